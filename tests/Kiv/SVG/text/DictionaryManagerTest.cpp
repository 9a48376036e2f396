#include "DataFolder.h"
#include "Kiv/SVG/text/DictionaryManager.h"

namespace {

class DictionaryManagerTest : public DataFolderTest {
 protected:
  DictionaryManagerTest() {
    Write("Database/Localization.xml", R"(<Words>
      <Phrase tag="Hello"><english>Hi</english><french>Salut</french><japanese>Алло</japanese><italian/></Phrase>
      <Phrase tag="Hello"><french>Bonjour</french></Phrase>
      <Phrase tag="menu.title"><english>Title</english></Phrase>
      <Phrase tag="Loading."><english>&#10;&#9; one\ntwo &#10;</english></Phrase>
      <Phrase tag="Blank"><english>[empty]</english></Phrase>
      <Phrase tag=""/>
      <Phrase tag="Late"><english>Late</english></Phrase></Words>)");
  }
  DictionaryManager m_manager;
};

TEST_F(DictionaryManagerTest, PhrasesAreFoundByTagAndLanguage) {
  DictionaryResource& dictionary = *m_manager.LoadDictionary("Localization.xml");
  const struct {
    const char *language, *tag, *phrase;
  } cases[] = {
      {"french", "Hello", "Salut"}, {"german", "Hello", "Hi"},    {"italian", "Hello", ""},
      {"debug", "Hello", "Salut"},  {"english", "hello", "none"}, {"english", "menu.title", "none"},
      {"english", "Blank", " "},    {"english", "Late", "none"},  {"english", "Loading.", " one\ntwo "},
  };
  for (auto& [language, tag, expected] : cases) {
    dictionary.SetLanguage(language);
    EXPECT_EQ(phrase(tag, "none"), expected) << tag << " in " << language;
  }
  EXPECT_EQ(m_manager.LoadDictionary("Missing.xml"), &dictionary);
}

TEST_F(DictionaryManagerTest, OnlyAReadableDownloadReplacesThePhrases) {
  m_manager.ReLoadDictionaryFromData("<html/>", "Localization.xml");
  DictionaryResource* dictionary = m_manager.LoadDictionary("Localization.xml");
  dictionary->SetLanguage("french");
  const std::string download = "<Words><Phrase tag='Hello'><french>Coucou</french></Phrase></Words>";
  m_manager.ReLoadDictionaryFromData(download.substr(0, download.size() - 3), "Localization.xml");
  EXPECT_EQ(phrase("Hello"), "Salut");
  EXPECT_EQ(m_manager.ReLoadDictionaryFromData(download, "Localization.xml"), dictionary);
  EXPECT_EQ(phrase("Hello"), "Coucou");
  EXPECT_EQ(phrase("Blank", "none"), "none");
}

}  // namespace
