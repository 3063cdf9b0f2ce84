/*
 * Sends requests to a local server and checks what goes over the wire, which status comes back and
 * in which order. The fixture's request() builds requests whose callbacks note path, status and
 * body, while answer() picks the server's behaviour from the path. Callbacks come as frames pass,
 * so each test sends first, then lets frames run, then compares the notes. A status of -1 stands
 * for an exchange that brought no usable answer.
 */
#include "engine/platform/Http.h"

#include "engine/platform/Transfer.h"

#include "Frames.h"
#include "LocalServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class HttpExchanges : public testing::Test {
protected:
    HttpExchanges()
    {
        Clock::useManual();
        Background::setHeld([this] { return server.held(); });
    }
    ~HttpExchanges() override
    {
        // The predicate uses the server of this fixture and must be gone before the server is.
        Background::setHeld({});
        Clock::useMachine();
    }

    // Answers are noted as "PATH STATUS BODY".
    HttpRequest* request(const std::string& path, const std::string& body = "")
    {
        // The path is copied into the callback, which runs long after this call has returned.
        return create<HttpRequest>(server.url(path), body, [this, path](const HttpResponse& response) {
            answers.push_back(path + " " + std::to_string(response.status) + " " + response.body);
            headers = response.headers;
        });
    }

    std::string answer(const std::string& request)
    {
        // The text is searched for in the whole request and the first match wins, so headers and
        // bodies used in the tests must not contain one of these paths.
        if (request.find("/silent") != std::string::npos) return LocalServer::Silence;
        if (request.find("/drop") != std::string::npos) return "";
        if (request.find("/half") != std::string::npos)
            return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\nConnection: close\r\n\r\nhalf";
        // No length is announced, so the client can notice only while reading that the body is one
        // byte longer than LongestReply.
        if (request.find("/endless") != std::string::npos)
            return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(LongestReply + 1, 'x');
        if (request.find("/away") != std::string::npos)
            return "HTTP/1.1 302 Found\r\nLocation: /ok\r\nContent-Length: 0\r\n\r\n";
        if (request.find("/conflict") != std::string::npos) return LocalServer::reply(409, "other device");
        return LocalServer::reply(200, "fine");
    }

    LocalServer server{[this](const std::string& request) { return answer(request); }};
    std::vector<std::string> answers;
    std::string headers;
};

} // namespace

TEST_F(HttpExchanges, SendWhatTheyAreGiven)
{
    // The length is given because the text has a zero byte inside; without it the string would end
    // after "a".
    const std::string body("a\0b", 3);
    HttpRequest* post = request("/ok", body);
    // Missing blanks after the colon, an empty value and a blank at the end must all reach the
    // server unchanged.
    post->setHeaders({"Auth:T", "Content-Type:application/octet-stream", "Empty:", "Last: value "});
    Http::get().send(post);
    EXPECT_TRUE(answers.empty());
    frames(1);
    EXPECT_THAT(answers, ElementsAre("/ok 200 fine"));
    EXPECT_THAT(headers, HasSubstr("\r\nAuth:T\r\n"));

    const std::string sent = server.requests().at(0);
    EXPECT_THAT(sent, HasSubstr("POST /ok HTTP/1.1\r\n"));
    EXPECT_THAT(sent, HasSubstr("\r\nAuth:T\r\nContent-Type:application/octet-stream\r\nEmpty:\r\nLast: value \r\n"));
    // Nor may headers be added that would change the exchange, such as a wait for permission to
    // send the body or an offer to take packed answers.
    EXPECT_THAT(sent, Not(HasSubstr("Expect")));
    EXPECT_THAT(sent, Not(HasSubstr("Accept-Encoding")));
    EXPECT_TRUE(sent.ends_with("\r\n\r\n" + body));

    // A large body must arrive whole too. The recorded request includes its headers and is
    // therefore longer than the body alone.
    Http::get().send(request("/ok", std::string(300'000, 'x')));
    frames(1);
    EXPECT_EQ(answers.size(), 2u);
    EXPECT_GT(server.requests().at(1).size(), 300'000u);
}

TEST_F(HttpExchanges, TellFailuresFromAnswers)
{
    for (const char* path : {"/conflict", "/drop", "/half", "/endless", "/away"}) Http::get().send(request(path));
    HttpRequest* nobody = create<HttpRequest>("http://127.0.0.1:1/", "", [this](const HttpResponse& response) {
        answers.push_back("refused " + std::to_string(response.status));
    });
    Http::get().send(nobody);
    // Other schemes than those of the web are refused: status -1 and no body, so no local file can
    // be read this way.
    Http::get().send(create<HttpRequest>("file:///etc/hostname", "", [this](const HttpResponse& response) {
        answers.push_back("file " + std::to_string(response.status) + response.body);
    }));
    // Seven requests, seven frames. A 409 is an answer and keeps its body, a 302 is handed over
    // without being followed, and the part of "/half" that did arrive is dropped.
    frames(7);
    EXPECT_THAT(answers, ElementsAre("/conflict 409 other device", "/drop -1 ", "/half -1 ", "/endless -1 ",
                                     "/away 302 ", "refused -1", "file -1"));
}

TEST_F(HttpExchanges, KeepTheirOrderWhileUrgentOnesPassBy)
{
    Http::get().setTimeouts(30, 60);
    Http::get().send(request("/silent"));
    Http::get().send(request("/second"));
    Http::get().send(request("/third"));
    // "/silent" blocks the queue, and "/second" and "/third" wait behind it. The urgent request
    // doesn't queue and is answered first.
    Http::get().sendImmediately(request("/urgent"));
    while (!server.held()) frames(1, 0);
    frames(1);
    EXPECT_THAT(answers, ElementsAre("/urgent 200 fine"));

    // The limit of 60 isn't reached yet after these frames; the three that follow pass it, and
    // "/silent" fails.
    frames(59, 1);
    EXPECT_EQ(answers.size(), 1u);
    frames(3, 1);
    EXPECT_EQ(answers.at(1), "/silent -1 ");
    while (server.held()) frames(1, 0); // until it has noticed that nobody waits any more
    frames(2);
    EXPECT_THAT(answers, ElementsAre("/urgent 200 fine", "/silent -1 ", "/second 200 fine", "/third 200 fine"));
}

TEST_F(HttpExchanges, HoldTheirRequestUntilTheCallbackIsOver)
{
    HttpRequest* first = create<HttpRequest>(server.url("/ok"), "", [&](const HttpResponse& response) {
        EXPECT_GE(response.request->referenceCount(), 1);
        EXPECT_EQ(response.request->url(), server.url("/ok"));
        // Sending from inside a callback must work, as the next request often depends on the last
        // answer.
        Http::get().send(request("/again"));
    });
    // A weak reference doesn't keep the request alive, so it shows afterwards that the queue has
    // let go of it.
    Weak<HttpRequest> watched(first);
    Http::get().send(first);
    frames(4);
    EXPECT_EQ(watched.get(), nullptr);
    EXPECT_THAT(answers, ElementsAre("/again 200 fine"));
}
