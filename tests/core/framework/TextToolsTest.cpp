/*
 * Checks the helpers that turn outside text into values: word lists, compressed strings, web
 * addresses, JSON and time replies. Damaged input is expected to give an empty result and not an
 * error. The last test joins the parts, with local servers answering the time requests and a
 * manual clock that makes the outcome exact.
 */
#include <gtest/gtest.h>
#include <pugixml.hpp>

#include "core/framework/PlatformUtils.h"
#include "core/framework/config/Deployment.h"
#include "core/framework/data/CompressedString.h"
#include "core/framework/data/ProfanityFilter.h"
#include "core/framework/network/HttpRequest.h"
#include "core/framework/time/NetworkTime.h"
#include "engine/base/Clock.h"
#include "engine/network/LocalServer.h"

namespace {

TEST(ProfanityFilter, FindsDisguisedWords) {
  pugi::xml_document list;
  // The empty word, the phrase without a word and the element of another name must add nothing; an
  // empty word would otherwise be found in any text.
  list.load_string("<Dictionary><Phrase word='badword'/><Phrase word=''/><Phrase/><Other word='good'/></Dictionary>");
  Kiv::ProfanityFilter filter;
  EXPECT_FALSE(filter.ContainsBadWord("badword"));
  filter.ParseXML(list.document_element());
  // Case, spaces and punctuation are ignored, and digits may stand for letters: 8 for b, 4 for a
  // and 0 for o. The accented letter is not treated as a plain a.
  const std::pair<const char*, bool> cases[] = {{"BaDWoRd", true},  {"bad-word", true},     {"Bad Word_9", true},
                                                {"b4dw0rd9", true}, {"8AD w0rd", true},     {"goodword", false},
                                                {"", false},        {"b\u00e4dword", false}};
  for (const auto& [name, isBad] : cases) EXPECT_EQ(filter.ContainsBadWord(name), isBad) << name;
}

TEST(CompressedString, RestoresEveryText) {
  for (const std::string text : {"", "a", "\u00e9t\u00e9 \U0001F41F"})
    EXPECT_EQ(Kiv::CompressedString::Decode(Kiv::CompressedString::Encode(text)), text);
  EXPECT_EQ(Kiv::CompressedString::Decode("no base64!"), std::nullopt);
  EXPECT_EQ(Kiv::CompressedString::Decode("bm8gZ3ppcA=="), std::nullopt);
}

TEST(HttpRequest, EncodesAddressesAndParsesObjects) {
  // The last letter is two bytes in UTF-8, and each byte gets its own escape.
  EXPECT_EQ(Kiv::HttpRequest::Urlencode("a-b_c.d~ /\u00e9"), "a-b_c.d~%20%2F%C3%A9");
  EXPECT_EQ(Kiv::HttpRequest::StringToJson(R"({"a":[1,{"b":true}]})")["a"][1]["b"].AsBool(), true);
  // An array is valid JSON but not an object, so it counts as missing like the broken texts.
  for (const char* text : {"", "[1]", "{"}) EXPECT_TRUE(Kiv::HttpRequest::StringToJson(text).IsMissing()) << text;

  Kiv::HttpConnection connection("example.org", false);
  connection.SetSecure(true);
  connection.AddHeader("A", "x");
  connection.AddHeader("B", "y");
  EXPECT_EQ(connection.GetUrl(), "https://example.org");
  EXPECT_EQ(connection.GetHeadersCombined(), "A: x\r\nB: y\r\n");
}

TEST(NetworkTime, ReadsDaytimeReplies) {
  const std::string reply = "\n60310 24-01-01 12:30:15 00 0 0 123.4 UTC(NIST) * \n";
  EXPECT_EQ(networkTime::readDaytime(reply), fromCalendar({2024, 1, 1, 12, 30, 15}));
  // The year has two digits: 24 is read as 2024, but 99 as 1999.
  EXPECT_EQ(networkTime::readDaytime("\n51544 99-12-31" + reply.substr(15)), fromCalendar({1999, 12, 31, 12, 30, 15}));
  const std::string bad[] = {"", reply.substr(0, 47), "\n60310 24-01-01 12:30:15 00 0 0 123.4 UTC(ELSE) * \n",
                             "\n60310 24-xx-01 12:30:15 00 0 0 123.4 UTC(NIST) * \n"};
  for (const std::string& text : bad) EXPECT_EQ(networkTime::readDaytime(text), std::nullopt) << text;
}

TEST(NetworkTime, CorrectsTheClock) {
  const LocalServer web([](const std::string&) { return page(R"({"utc":1704110400500})"); });
  const LocalServer daytime([](const std::string&) { return "\n60310 24-01-01 13:00:00 00 0 0 123.4 UTC(NIST) * \n"; },
                            true);
  const double noon = fromCalendar({2024, 1, 1, 12, 0, 0});
  // With the clock held at 0, GetTime shows nothing but the correction that was fetched.
  Clock::SetManual(true);
  Clock::SetDate(0);

  EXPECT_FALSE(PlatformUtils::SyncTimeWithWebService().get());  // none is named
  EXPECT_FALSE(PlatformUtils::SyncTimeWithNTPServer().get());
  EXPECT_EQ(PlatformUtils::GetTime(), 0);

  Deployment::Get().webTimeService = web.Address();
  EXPECT_TRUE(PlatformUtils::SyncTimeWithWebService().get());
  // The web service counts in milliseconds, so the trailing 500 becomes half a second.
  EXPECT_EQ(PlatformUtils::GetTime(), noon + 0.5);
  Deployment::Get().daytimeServers = {daytime.Address().substr(7), "127.0.0.1:1"};  // one of the two is down
  EXPECT_TRUE(PlatformUtils::SyncTimeWithNTPServer().get());
  // The new correction replaces the earlier one instead of adding to it, so the half second is
  // gone.
  EXPECT_EQ(PlatformUtils::GetTime(), noon + 3600);
  EXPECT_TRUE(PlatformUtils::IsTimeTrused());
}

}  // namespace
