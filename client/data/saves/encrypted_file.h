#pragma once

#include "base/function_ref.h"
#include "base/json.h"
#include "base/pack/crypto.h"

#include <string>
#include <string_view>

namespace Dunmere {

// A JSON text on the disk, under the key of the settings: a save, the list of accounts.
class EncryptedFile {
public:
    enum class Status { Read, Missing, Unreadable, CipherError, BadJson, Null };
    struct Result {
        Status status = Status::Read;
        std::string reason = {}; // of Unreadable and BadJson; it never quotes the text
    };

    explicit EncryptedFile(std::string path) : m_path(std::move(path)) {}

    // `parse` gets the text without the nulls in its lists, and throws when it does not fit.
    Result Read(Base::FunctionRef<void(Base::JsonView)> parse) const;
    bool Write(std::string_view json) const; // whole or not at all
    // Renames the file, if there is one, so that the next write does not destroy what somebody may yet recover.
    void SetAside() const;

    static Base::Pack::Aes256 CreateRijndael();

private:
    std::string m_path;
};

} // namespace Dunmere
