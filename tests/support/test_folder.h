#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

// An empty folder that goes with the test. Runs of the engine that get it as their `data` follow one another on it.
class TestFolder {
public:
    TestFolder() {
        if (!::mkdtemp(m_path.data())) throw std::runtime_error("Cannot make " + m_path);
    }
    ~TestFolder() { std::filesystem::remove_all(m_path); }
    TestFolder(const TestFolder&) = delete;

    const std::string& path() const { return m_path; }

private:
    std::string m_path = std::filesystem::temp_directory_path() / "match3-test-XXXXXX";
};
