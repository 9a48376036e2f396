/*
 * Runs the selected Google Test cases one by one in forked children and reports the failures.
 * After the framework has read its flags, selectedTests turns the filter into full test names, and
 * passesInChildProcess narrows the filter to one name in each child and calls runHere there. When
 * at most one test is selected, or the tests are only to be listed, runHere is called directly
 * without a fork.
 */
#include <cstdlib>
#include <filesystem>
#include <fnmatch.h>
#include <gtest/gtest.h>
#include <sstream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

#include "core/framework/debug/Debug.h"

namespace {

// Runs the selected test in this process, with a home folder of its own: it must not touch what the player has saved.
int runHere() {
  // mkdtemp replaces the six X characters in place, so it needs a string that can be written to.
  std::string folder = (std::filesystem::temp_directory_path() / "tavrin-test-XXXXXX").string();
  if (!mkdtemp(folder.data())) {
    std::perror(folder.c_str());
    return 1;
  }
  // The environment has to be ready before any test starts the game. The XDG folders would take
  // precedence over HOME, and the locale variables would make the results depend on the machine.
  for (const char* name : {"TEST_TMPDIR", "TMPDIR", "HOME"}) setenv(name, folder.c_str(), 1);
  for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "LC_ALL", "LC_MESSAGES", "LANG"}) unsetenv(name);
  Kiv::Debug::s_Verbosity = Kiv::Debug::eProblems;

  const int result = RUN_ALL_TESTS();
  // With an error code remove_all does not throw, so a failed cleanup cannot change the test
  // result.
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return result;
}

bool passesInChildProcess(const std::string& test) {
  // Output that is still buffered would be copied into the child and printed twice.
  std::fflush(nullptr);
  const pid_t child = fork();
  if (child == 0) {
    GTEST_FLAG_SET(filter, test);
    // The child must end here. If it returned, it would carry on with the loop in main and fork
    // the remaining tests itself.
    std::exit(runHere());
  }
  int status = 0;
  // A failed fork gives -1 and counts as a failure, and so does a child that a signal has ended.
  return child > 0 && waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

bool matchesAny(const std::string& name, const std::string& patterns) {
  std::istringstream list(patterns);
  for (std::string pattern; std::getline(list, pattern, ':');)
    if (fnmatch(pattern.c_str(), name.c_str(), 0) == 0) return true;
  return false;
}

// The tests that --gtest_filter selects: "WANTED:WANTED-UNWANTED:UNWANTED".
std::vector<std::string> selectedTests() {
  const std::string filter = GTEST_FLAG_GET(filter);
  // "A.*-A.Slow*" gives "A.*" and "A.Slow*". A filter that begins with the minus selects
  // everything except what follows, and one without a minus is taken whole.
  const size_t minus = filter.find('-');
  const std::string wanted = minus == 0 ? "*" : filter.substr(0, minus);
  const std::string unwanted = minus == std::string::npos ? "" : filter.substr(minus + 1);

  std::vector<std::string> names;
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  for (int i = 0; i < all.total_test_suite_count(); i++) {
    const testing::TestSuite& suite = *all.GetTestSuite(i);
    for (int k = 0; k < suite.total_test_count(); k++) {
      const std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(k)->name();
      if (matchesAny(name, wanted) && !matchesAny(name, unwanted)) names.push_back(name);
    }
  }
  return names;
}

}  // namespace

// The game's singletons last as long as the process, so every test gets a process of its own.
int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  const std::vector<std::string> tests = selectedTests();
  if (tests.size() <= 1 || GTEST_FLAG_GET(list_tests)) return runHere();

  std::vector<std::string> failed;
  for (const std::string& test : tests)
    if (!passesInChildProcess(test)) failed.push_back(test);
  for (const std::string& test : failed) std::printf("FAILED: %s\n", test.c_str());
  std::printf("%zu passed, %zu failed\n", tests.size() - failed.size(), failed.size());
  // The exit status tells a calling script whether any test failed.
  return failed.empty() ? 0 : 1;
}
