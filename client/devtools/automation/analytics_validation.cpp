/*
 * Reads back the files that analytics has written and checks the order of their entries. Both
 * checks go through the file once, stop at the first fault and report it through Invalid, which
 * logs an error and supplies the false they return. A file that cannot be read only gives a
 * warning.
 */
#include "client/devtools/automation/analytics_validation.h"

#include "base/text.h"
#include "client/devtools/csv/csv.h"
#include "client/services/analytics/analytics.h"
#include "engine/content/files.h"
#include "engine/log/log.h"

#include <sstream>

namespace Dunmere {

static bool Invalid(const std::string& what) {
    Engine::Log::error("Invalid " + what);
    return false;
}

bool ValidateLevelSummaries() {
    using Step = Analytics::LevelSummaryValidationStep;
    const std::string path = Analytics::AnalyticsLevelSummaryValidationFile();
    const auto text = Engine::Files::read(path);
    if (!text) {
        Engine::Log::warning("Failed to read level summary validation file: " + path);
        return true;
    }
    const std::vector<Step> steps = CSV::Deserialize<Step>(*text, false);
    for (size_t i = 0; i < steps.size(); ++i) {
        const Step& step = steps[i];
        // Steps come in pairs: even indices must be starts, odd ones ends.
        const bool isEnd = i % 2 == 1;
        if (step.type != (isEnd ? Step::Type::End : Step::Type::Start)) {
            return Invalid("level summary validation step: " + std::string(Base::enumName(step.type)));
        }
        // An end has an odd index, so there is a step before it, and the previous round has proved
        // that it is a start.
        if (isEnd && step.levelMax != steps[i - 1].levelMax) {
            return Invalid("level summary validation level_max: " + Base::toText(step.levelMax));
        }
        if (isEnd && step.attempt != steps[i - 1].attempt) {
            return Invalid("level summary validation level_attempts: " + Base::toText(step.attempt));
        }
    }
    // A last start without an end passes, as does an empty list.
    return true;
}

bool ValidateFunnelSteps() {
    const std::string path = Analytics::AnalyticsFunnelLogFile();
    const auto text = Engine::Files::read(path);
    if (!text) {
        Engine::Log::warning("Failed to read analytics funnel log file for validation: " + path);
        return true;
    }
    std::istringstream lines(*text);
    int expected = 1;
    // The first empty line ends the check; what follows it is not read.
    for (std::string line; std::getline(lines, line) && !line.empty(); ++expected) {
        const size_t end = line.find('_');
        if (end == std::string::npos) return Invalid("funnel file contents");
        // The number stands before the first underscore: "3_abc" is right only as the third line.
        const auto number = Base::toNumber<int>(line.substr(0, end));
        if (!number) return Invalid("funnel line index");
        if (*number != expected) return Invalid("funnel step: " + line + ", expected: " + Base::toText(expected));
    }
    return true;
}

} // namespace Dunmere
