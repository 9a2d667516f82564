#include "server/consents.h"

#include <algorithm>

namespace Server {

static void CheckQuestions(const std::vector<Consents::Question>& questions) {
    for (const Consents::Question& question : questions) {
        Require(!question.id.empty() && !question.version.empty(), question.id, "needs an id and a version");
        Require(question.texts.contains(FallbackLanguage), question.id + "/texts", "has no English");
    }
}

Consents::Consents(Database& database, const ServedFolder& data)
    : m_database(database), m_questions(ReadDataFile<std::vector<Question>>(data, "consents.json", CheckQuestions)) {}

Wire::ConsentList Consents::List(const std::string& player, const std::string& locale, const std::string& origin) {
    Wire::ConsentList list;
    for (const Question& question : m_questions) {
        Wire::Consent consent{.Id = question.id, .Version = question.version};
        const auto& [language, sections] = InLanguageOf(locale, question.texts);
        const std::string page = origin + Wire::PagesPath + question.page + "?locale=" + language;
        for (const auto& [id, text] : sections) {
            consent.Sections.push_back({id, text, language, id == Wire::Terms::Read ? page : ""});
        }
        m_database.Each("SELECT version, answer, time FROM consents WHERE player = ? AND consent = ?",
                        {player, question.id}, [&](const Database::Row& row) {
                            const bool isCurrent = row.Text(0) == question.version;
                            consent.Answer =
                                isCurrent ? Wire::ConsentAnswer(row.Number(1)) : Wire::ConsentAnswer::Obsolete;
                            consent.Modified = row.Number(2);
                        });
        list.consents.push_back(std::move(consent));
    }
    return list;
}

void Consents::Answer(const std::string& player, const Wire::AnswerConsent& given) {
    const auto isMeant = [&](const Question& one) { return one.id == given.id && one.version == given.version; };
    if (std::ranges::none_of(m_questions, isMeant)) throw Refused(400, "There is no such consent in this version");
    m_database.Run("INSERT OR REPLACE INTO consents VALUES (?, ?, ?, ?, ?)",
                   {player, given.id, given.version, std::int64_t(given.answer), NowInSeconds()});
}

} // namespace Server
