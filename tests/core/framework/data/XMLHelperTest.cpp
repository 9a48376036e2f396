/*
 * Walks through a document that mixes texts and elements and checks that the helpers step over the
 * texts.
 */
#include <gtest/gtest.h>

#include "core/framework/data/XMLHelper.h"
#include "engine/files/Xml.h"

TEST(XMLHelperTest, FindsElementsBetweenTexts) {
  pugi::xml_document document;
  ASSERT_TRUE(readXml("<r>words<a>\n\t one <b>two </b>\r\n</a>more<A/><a id='last'/>end</r>", document));
  const pugi::xml_node first = XMLHelper::FirstChildElement(document.document_element());
  EXPECT_STREQ(first.name(), "a");
  // Names are case-sensitive: A comes next in the document but is skipped when looking for a.
  EXPECT_EQ(XMLHelper::NextSiblingElement(first), XMLHelper::FindChildElement(first.parent(), "A"));
  EXPECT_FALSE(XMLHelper::FindChildElement(first.parent(), "b")) << "only children count";

  const pugi::xml_node last = XMLHelper::FindNextSiblingElement(first, "a");
  EXPECT_STREQ(last.attribute("id").value(), "last");
  EXPECT_FALSE(XMLHelper::NextSiblingElement(last));
  // Tabs and line breaks vanish while spaces stay, and nested text is included.
  EXPECT_EQ(XMLHelper::GetInnerText(first), " one two ");
  EXPECT_EQ(XMLHelper::GetInnerText(last), std::nullopt);
}
