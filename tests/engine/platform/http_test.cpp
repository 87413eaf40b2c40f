/*
 * These tests send HttpPost to a server that runs on its own thread for the length of one test.
 * One path echoes the request and another holds it open until the test is over, which gives the
 * client something to cancel or time out on. The outcome tells failures apart, while an HTTP error
 * status still counts as an answer.
 */
#include "engine/platform/http.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <httplib.h>

using namespace std::chrono_literals;
using Outcome = HttpResponse::Outcome;

namespace {

/// A real server on loopback.
class Http : public testing::Test {
protected:
    void SetUp() override {
        m_server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.status = 404;
            response.set_content(request.get_header_value("Content-Type") + " " + request.body, "text/plain");
        });
        m_server.Post("/hang", [this](const httplib::Request&, httplib::Response&) {
            // The flag tells the test that the request has arrived, so it can cancel one that is
            // truly under way.
            m_hanging = true;
            m_ended.wait(false);
        });
        m_port = m_server.bind_to_any_port("127.0.0.1");
        m_listener = std::thread([this] { m_server.listen_after_bind(); });
        // No request may be sent before the listener runs.
        while (!m_server.is_running())
            std::this_thread::yield();
    }

    void TearDown() override {
        // A handler may still wait in /hang. It has to be let go before the join, which would
        // otherwise never return.
        m_ended = true;
        m_ended.notify_all();
        m_server.stop();
        m_listener.join();
    }

    std::string Url(std::string_view path) const { return fmt::format("http://127.0.0.1:{}{}", m_port, path); }

    std::atomic<bool> m_hanging = false;

private:
    httplib::Server m_server;
    std::thread m_listener;
    std::atomic<bool> m_ended = false;
    int m_port = 0;
};

} // namespace

TEST_F(Http, AnAnswerOfAnyStatusComesBackWhole) {
    const HttpResponse response = HttpPost({.url = Url("/echo"), .body = "{}"});
    EXPECT_EQ(response.outcome, Outcome::Answered);
    EXPECT_EQ(response.status, 404);
    // The request names no content type, so the one echoed here was put in by HttpPost.
    EXPECT_EQ(response.body, "application/json {}");
}

TEST_F(Http, FailuresAreToldApart) {
    // With an hour to go, only the cancel check can end this request.
    EXPECT_EQ(HttpPost({.url = Url("/hang"), .timeout = 1h}, [&] { return m_hanging.load(); }).outcome,
              Outcome::Cancelled);
    EXPECT_EQ(HttpPost({.url = Url("/hang"), .timeout = 30ms}).outcome, Outcome::TimedOut);
    // The body is empty, but the echoed content type alone is longer than four bytes.
    EXPECT_EQ(HttpPost({.url = Url("/echo"), .maxResponseBytes = 4}).outcome, Outcome::TooLarge);
    EXPECT_EQ(HttpPost({.url = "http://127.0.0.1:1/"}).outcome, Outcome::ConnectionFailed);
    // Plain http is refused for other hosts, also where the loopback address is only the start of
    // a longer host name, or where localhost is the user name before an @.
    for (const char* url : {"http://example.com/", "http://127.0.0.1.example.com/", "http://localhost@example.com/",
                            "file:///etc/passwd", ""})
        EXPECT_EQ(HttpPost({.url = url}).outcome, Outcome::BadAddress) << url;
}
