/*
 * Speaks HTTP over plain loopback sockets and, on top of that, plays a client of the game server.
 * `get` and `post` build the text of a request, and `sendBytes` sends it and splits the answer
 * into status, head and body. `Player::ask` wraps the data in an enciphered envelope, posts it and
 * keeps the deciphered reply for `number`, `text` and `has`. Each request replaces that reply, so
 * a value needed later must be read before the next one.
 */
#include "tests/support/Wire.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <netinet/in.h>
#include <rapidjson/pointer.h>
#include <sys/socket.h>
#include <unistd.h>

namespace wire {

// When the connection fails or no complete head arrives, the reply stays empty with status 0.
Reply sendBytes(int port, std::string_view bytes)
{
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(port);
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    std::string answer;
    if (connect(connection, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0) {
        while (!bytes.empty()) {
            // `send` may take only a part, hence the loop. MSG_NOSIGNAL makes a closed connection
            // an error instead of a SIGPIPE that would end the test.
            const ssize_t count = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count <= 0) break;
            bytes.remove_prefix(count);
        }
        // Tells the server that the request is complete while the answer can still be read.
        shutdown(connection, SHUT_WR);
        char buffer[16 << 10];
        for (ssize_t count; (count = recv(connection, buffer, sizeof buffer, 0)) > 0;) answer.append(buffer, count);
    }
    close(connection);

    Reply reply;
    const std::size_t end = answer.find("\r\n\r\n");
    if (end == std::string::npos) return reply;
    // The head keeps the line end of its last header; the body begins after all four characters.
    reply.head = answer.substr(0, end + 2);
    reply.body = answer.substr(end + 4);
    // From "HTTP/1.1 200 OK", atoi reads " 200 OK" and gives 200.
    reply.status = std::atoi(reply.head.c_str() + reply.head.find(' '));
    return reply;
}

// Each line in `headers` must bring its own line end, since only the blank line that closes the
// head is added.
Reply get(int port, std::string_view path, std::string_view headers)
{
    return sendBytes(port,
                     "GET " + std::string(path) + " HTTP/1.1\r\nHost: 127.0.0.1\r\n" + std::string(headers) + "\r\n");
}

Reply post(int port, std::string_view path, std::string_view body, std::string_view headers)
{
    return sendBytes(port, "POST " + std::string(path) + " HTTP/1.1\r\nHost: 127.0.0.1\r\n" + std::string(headers) +
                               "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + std::string(body));
}

Player::Player(int port) : port_(port), cipher_(settings().bodyCipher) {}

// `data` and `token` go into the JSON unescaped, and the token without quotes, so both must
// already be valid there. The request is enciphered as Aes; `cipher` names only what the reply
// shall use.
int Player::ask(std::string_view path, std::string_view data)
{
    std::string envelope = "{\"data\":{" + std::string(data) + "},\"response-auth\":\"" + cipher +
                           "\",\"lang\":100,\"channel\":\"GOOGLE_PLAY\",";
    if (!token.empty()) envelope += "\"token\":" + token + ',';
    envelope += "\"tm\":1767225600000}";
    const Reply reply =
        post(port_, path, cipher_.encipher(BodyCipher::Aes, envelope),
             "AID:90000001ap\r\nPF:G\r\nAVS:1.44.102_1.0.0\r\nRVS:3\r\nAuth:T\r\nTF:1\r\nConnection:close\r\n");

    reply_ = rapidjson::Document(); // a new one, for a document never gives memory back
    const std::size_t auth = reply.head.find("Auth");
    if (reply.status != 200 || auth == std::string::npos) return -1;
    // The letter directly behind "Auth:" names the cipher of the reply: in "Auth:T" it is five
    // characters on, the T.
    const auto text = cipher_.decipher(BodyCipher::typeOf(reply.head[auth + 5]), reply.body);
    if (!text) return -1;
    reply_.Parse(*text);
    return has("/rt") ? static_cast<int>(number("/rt")) : -1;
}

// The first attempt adds "tranid":"t1", the next "t2". Without data no comma may stand in front.
int Player::askAnew(std::string_view path, std::string_view data)
{
    const std::string id = R"("tranid":"t)" + std::to_string(++attempts_) + '"';
    return ask(path, data.empty() ? id : std::string(data) + ',' + id);
}

int64_t Player::number(std::string_view path) const
{
    const auto* value = rapidjson::Pointer("/data" + std::string(path)).Get(reply_);
    return value && value->IsInt64() ? value->GetInt64() : -1;
}

std::string Player::text(std::string_view path) const
{
    const auto* value = rapidjson::Pointer("/data" + std::string(path)).Get(reply_);
    return value && value->IsString() ? value->GetString() : "";
}

bool Player::has(std::string_view path) const { return rapidjson::Pointer("/data" + std::string(path)).Get(reply_); }

std::string Player::deviceInfo() const { return R"("udid":"","mac":"02:00:00:00:00:01","ifa":")" + device + '"'; }

bool Player::begin()
{
    if (ask("/getatoken", deviceInfo() + R"(,"platform":0,"account":"")") != 0) return false;
    // The atoken is read from the last reply while the arguments are built, before `ask` replaces
    // that reply.
    if (ask("/aregist", "\"atoken\":" + std::to_string(number("/atoken")) + ',' + deviceInfo()) != 0) return false;
    code = static_cast<int>(number("/code"));
    // Must be set before /initsave, whose envelope carries it.
    token = text("/token");
    password = text("/pw");
    return ask("/initsave",
               R"("skin":2,"makeup_type":1,"hair_type":1,"dress_type":1,"code":)" + std::to_string(code)) == 0;
}

// Needs the code and password that `begin` stored. Results 0 and 1 both bring a new token; after
// others the old one stays.
int Player::logIn()
{
    if (ask("/getatoken", deviceInfo() + R"(,"platform":0,"account":"")") != 0) return -1;
    const int rt = ask("/alogin", "\"code\":" + std::to_string(code) + ",\"pw\":\"" + password +
                                      "\",\"atoken\":" + std::to_string(number("/atoken")) + ',' + deviceInfo());
    if (rt == 0 || rt == 1) token = text("/token");
    return rt;
}

} // namespace wire
