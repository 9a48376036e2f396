/*
 * Parses small XML texts and reads their content with the helper functions, then checks that
 * damaged or too deeply nested text leaves an empty document and an error message.
 */
#include <gtest/gtest.h>

#include "engine/files/Xml.h"

namespace {

TEST(Xml, ReadsTextAndNumbers) {
  pugi::xml_document document;
  ASSERT_TRUE(
      readXml("\xEF\xBB\xBF<menus><a x='1.5' y='2px' w=''>one <b>two</b><![CDATA[ & three]]></a></menus>", document));
  const auto node = document.document_element().child("a");
  EXPECT_EQ(innerText(node), "one two & three");
  EXPECT_EQ(xmlFloat(node, "x"), 1.5f);
  // "2px" is not entirely a number, so the default is used as if the attribute were missing.
  EXPECT_EQ(xmlInt(node, "y", 7), 7);
  EXPECT_EQ(xmlInt(node, "z", 7), 7);
  EXPECT_TRUE(node.attribute("w") && !node.attribute("z"));
}

TEST(Xml, RejectsDamagedTextAndIgnoresExternalEntities) {
  std::string deep;
  for (int i = 0; i < 200000; i++) deep += "<a>";
  // All elements are closed, so only the depth can be the reason for refusal.
  for (int i = 0; i < 200000; i++) deep += "</a>";
  for (const std::string& text : {std::string("<a><b></a>"), std::string("<a"), std::string("<a>\n<b>"), deep}) {
    pugi::xml_document document;
    std::string error;
    EXPECT_FALSE(readXml(text, document, &error)) << text.substr(0, 20);
    EXPECT_FALSE(error.empty());
    EXPECT_FALSE(document.first_child());
  }
  pugi::xml_document document;
  ASSERT_TRUE(readXml("<!DOCTYPE a [<!ENTITY f SYSTEM 'file:///etc/passwd'>]><a>&f;&amp;</a>", document));
  // The external entity stays as plain text, while the built-in one is decoded.
  EXPECT_EQ(innerText(document.document_element()), "&f;&");
}

}  // namespace
