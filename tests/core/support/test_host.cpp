/*
 * Feeds the meta game scripted time, chance, levels and products, and writes down in order what
 * the game tells it. One cursor runs through the random numbers, whichever method asks for them. A
 * host holds the core's clock from its construction to its destruction, so hosts that overlap must
 * go in the reverse order of their making.
 */
#include "core/support/test_host.h"

#include <stdexcept>

namespace Core::GameShared {

void RecordingLogger::LogCollection(const std::string& title, const GenericList<std::string>& items) {
    lines.push_back(title);
    for (const std::string& item : items) lines.back() += " " + item;
}

std::vector<std::string> RecordingLogger::Errors() const {
    std::vector<std::string> errors;
    for (const std::string& line : lines)
        if (line.starts_with("Error: ")) errors.push_back(line.substr(7));
    return errors;
}

TestHost::TestHost() : m_clockBefore(Base::setClock([this] { return now; })) {}

// The installed clock reads this object, so it must not outlive it.
TestHost::~TestHost() { Base::setClock(m_clockBefore); }

void TestHost::Init() {
    calls.push_back("Init");
    InitSaveData(*this, *this);
}

int32_t TestHost::NextRandom(int32_t otherwise) {
    return m_randomNumbersUsed < randomNumbers.size() ? randomNumbers[m_randomNumbersUsed++] : otherwise;
}

int32_t TestHost::RandomInt() { return NextRandom(0); }

int32_t TestHost::Random(int32_t min, int32_t max) {
    const int32_t number = NextRandom(min);
    // `max` itself is out: Random(0, 3) takes a 2 and throws for a 3. An empty range throws even
    // when the list is used up.
    if (number < min || number >= max) throw std::logic_error("Not a random number that was asked for");
    return number;
}

std::shared_ptr<const LevelConfiguration> TestHost::LoadLevel(int32_t levelId) {
    const auto found = levels.find(levelId);
    return found == levels.end() ? nullptr : found->second;
}

const HardIAP* TestHost::GetHardIAP(const std::string& productId, bool) {
    const auto found = products.find(productId);
    return found == products.end() ? nullptr : &found->second;
}

void TestHost::OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) {
    calls.push_back(operation->type);
    operations.push_back(operation);
}

} // namespace Core::GameShared
