/*
 * Answers HTTP requests on the loopback interface: one thread accepts connections and starts a
 * thread for each, which gathers requests, records them and sends what the handler returns. The
 * mutex guards the lists while these threads run, but the handler is called without it, perhaps
 * from several threads at once.
 */
#include "LocalServer.h"

#include <cstdlib>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

LocalServer::LocalServer(Handler handler) : handler_(std::move(handler))
{
    listener_ = socket(AF_INET, SOCK_STREAM, 0);
    // No port is named, so bind picks a free one and getsockname reads it back for url().
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    listen(listener_, 64);
    accepting_ = std::thread([this] {
        for (int connection; (connection = accept(listener_, nullptr, nullptr)) >= 0;) {
            const std::lock_guard lock(mutex_);
            connections_.push_back(connection);
            threads_.emplace_back([this, connection] { serve(connection); });
        }
    });
}

LocalServer::~LocalServer()
{
    // Ends the blocking accept. Once the accepting thread is joined, the lists of connections and
    // threads grow no more and need no lock. Descriptors are closed last, when no serving thread
    // can still use their numbers.
    shutdown(listener_, SHUT_RDWR);
    accepting_.join();
    for (const int connection : connections_) shutdown(connection, SHUT_RDWR);
    for (std::thread& thread : threads_) thread.join();
    for (const int connection : connections_) close(connection);
    close(listener_);
}

std::vector<std::string> LocalServer::requests()
{
    const std::lock_guard lock(mutex_);
    return requests_;
}

std::string LocalServer::reply(int status, const std::string& body)
{
    return "HTTP/1.1 " + std::to_string(status) + " Said\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\nAuth:T\r\n\r\n" + body;
}

void LocalServer::serve(int connection)
{
    std::string text;
    bool silent = false;
    char buffer[65536];
    for (ssize_t count; (count = recv(connection, buffer, sizeof buffer, 0)) > 0;) {
        text.append(buffer, count);
        const std::size_t head = text.find("\r\n\r\n");
        if (head == std::string::npos) continue;
        const std::size_t length = text.find("Content-Length: ");
        // If the header is absent or found behind the head, the body counts as 0 bytes. With a
        // length of 5 the request is whole at head + 9 bytes.
        const std::size_t body = length < head ? std::strtoul(text.c_str() + length + 16, nullptr, 10) : 0;
        if (text.size() < head + 4 + body) continue;
        {
            const std::lock_guard lock(mutex_);
            requests_.push_back(text);
        }
        const std::string answer = handler_(text);
        text.clear();
        if (answer == Silence) {
            ++held_;
            silent = true;
            continue;
        }
        if (!answer.empty()) send(connection, answer.data(), answer.size(), MSG_NOSIGNAL);
        // An empty answer or raw text that isn't HTTP ends the connection, as does the word
        // "close" anywhere in the answer.
        if (!answer.starts_with("HTTP") || answer.find("close") != std::string::npos) break;
    }
    shutdown(connection, SHUT_RDWR);
    if (silent) --held_;
}
