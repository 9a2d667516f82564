#pragma once

#include "core/wire/privacy.h"
#include "server/data_file.h"
#include "server/database.h"

#include <string>
#include <vector>

namespace Server {

// What players are asked to agree to, and what they have answered. A new version asks again.
class Consents {
public:
    struct Question {
        std::string id;
        std::string version;
        std::string page;              // which the section of the terms' button leads to
        Translated<Wire::Texts> texts; // by section
    };

    Consents(Database& database, const ServedFolder& data);

    Wire::ConsentList List(const std::string& player, const std::string& locale, const std::string& origin);
    void Answer(const std::string& player, const Wire::AnswerConsent& given);

private:
    Database& m_database;
    const std::vector<Question> m_questions;
};
BOOST_DESCRIBE_STRUCT(Consents::Question, (), (id, version, page, texts))

} // namespace Server
