/*
 * Reads and writes zip archives in memory through libzip. ZipReader checks the names and stated
 * sizes of all entries when it is made and keeps an index by name; read() then unpacks one file
 * and holds it to its stated size. writeZip() adds the files to an archive over a growing buffer,
 * closes it and reads the buffer back. Owned pointers release the library's objects when an
 * exception leaves a function, and are told to let go wherever the library takes an object over.
 */
#include "base/pack/zip.h"

#include <array>
#include <zip.h>

namespace Base::Pack {
namespace {

// The library's own account of what went wrong, freed with it.
struct Problem {
    Problem() { zip_error_init(&error); }
    ~Problem() { zip_error_fini(&error); }
    // A copy would free the same error details twice.
    Problem(const Problem&) = delete;
    Problem& operator=(const Problem&) = delete;

    [[noreturn]] void raise(const std::string& what) { throw Error(what + ": " + zip_error_strerror(&error)); }

    zip_error_t error;
};

// Discarding an archive closes it without writing its changes. Freeing a source gives up one
// reference to it; the source goes away with the last one.
struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
    void operator()(zip_source_t* source) const { zip_source_free(source); }
};
template<class T> using Owned = std::unique_ptr<T, Discard>;

// Accepts relative paths with "/" between parts that are neither empty nor "." or "..". So "a/b"
// passes, while "/a", "a//b", "a/" and "a/../b" do not. Backslash and colon are refused because
// they separate folders and name drives on Windows.
bool isPlainPath(std::string_view path) {
    if (path.find_first_of("\\:") != path.npos) return false;
    for (;;) {
        const std::size_t end = path.find('/');
        const std::string_view part = path.substr(0, end);
        if (part.empty() || part == "." || part == "..") return false;
        if (end == path.npos) return true;
        path.remove_prefix(end + 1);
    }
}

} // namespace

void ZipReader::Discard::operator()(zip* archive) const { zip_discard(archive); }

ZipReader::ZipReader(std::string archive, std::size_t limit) : m_bytes(std::move(archive)) {
    if (m_bytes.empty()) throw Error("Damaged zip archive: it is empty"); // the library would take it for a new one
    Problem problem;
    // The library neither copies nor frees these bytes, so m_bytes must stay unchanged while the
    // archive is open. It is declared before m_archive and therefore destroyed after it.
    Owned<zip_source_t> source(zip_source_buffer_create(m_bytes.data(), m_bytes.size(), 0, &problem.error));
    if (source) m_archive.reset(zip_open_from_source(source.get(), ZIP_RDONLY, &problem.error));
    if (!m_archive) problem.raise("Damaged zip archive");
    source.release(); // the archive has taken it over

    const auto count = static_cast<std::uint64_t>(zip_get_num_entries(m_archive.get(), 0));
    if (count > ZipEntryLimit) throw Error("The zip archive has too many entries");
    for (std::uint64_t index = 0; index < count; ++index) {
        zip_stat_t entry;
        // The library marks in "valid" which fields it has filled in; the others must not be read.
        if (zip_stat_index(m_archive.get(), index, 0, &entry) != 0 || !(entry.valid & ZIP_STAT_NAME) ||
            !(entry.valid & ZIP_STAT_SIZE))
            throw Error("Damaged zip archive: an entry without name or size");
        std::string name = entry.name;
        const bool isFolder = name.ends_with('/');
        // The slash at the end marks a folder and would count as an empty last part in
        // isPlainPath().
        if (isFolder) name.pop_back();
        if (!isPlainPath(name)) throw Error("The zip archive has an entry outside its own folder");
        // The limit shrinks to what is left for the entries that follow. With 100 bytes allowed,
        // an entry of 60 leaves 40, and one of 50 after it is refused. Testing before subtracting
        // keeps the unsigned number from wrapping round.
        if (entry.size > limit) throw Error("The zip archive unpacks to more than is allowed");
        limit -= entry.size;
        // Folders are checked like files but not listed. When a name occurs twice, the first entry
        // is kept, though both count towards the limit.
        if (!isFolder) m_entries.emplace(std::move(name), Entry{index, entry.size});
    }
}

std::vector<std::string> ZipReader::names() const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : m_entries) names.push_back(name);
    return names;
}

std::uint64_t ZipReader::size(std::string_view name) const {
    const auto found = m_entries.find(name);
    // An empty file gives 0 as well, so the size does not tell whether a file exists.
    return found != m_entries.end() ? found->second.size : 0;
}

std::optional<std::string> ZipReader::read(std::string_view name) {
    const auto found = m_entries.find(name);
    if (found == m_entries.end()) return {};
    const Entry entry = found->second;

    const Owned<zip_file_t> file(zip_fopen_index(m_archive.get(), entry.index, 0));
    if (!file) throw Error("Cannot read from zip archive: " + std::string(zip_strerror(m_archive.get())));
    std::string result;
    std::array<char, 64 * 1024> buffer;
    for (;;) {
        // The library tests the checksum when it comes to the end.
        const std::int64_t size = zip_fread(file.get(), buffer.data(), buffer.size());
        if (size < 0) throw Error("Damaged file in zip archive: " + std::string(zip_file_strerror(file.get())));
        if (size == 0) break;
        result.append(buffer.data(), static_cast<std::size_t>(size));
        // Stops data that goes on beyond the stated size. If an entry says 10 bytes but holds a
        // gigabyte, the loop ends after the first buffer and the test below throws. It also
        // catches a file that ends too early.
        if (result.size() > entry.size) break;
    }
    if (result.size() != entry.size) throw Error("Damaged file in zip archive: it has another size than it says");
    return result;
}

std::string writeZip(const std::vector<ZipFile>& files) {
    if (files.empty()) return std::string("PK\5\6").append(18, '\0'); // the library writes nothing then

    Problem problem;
    const Owned<zip_source_t> target(zip_source_buffer_create(nullptr, 0, 0, &problem.error));
    if (!target) problem.raise("Cannot write zip archive");
    Owned<zip_t> archive(zip_open_from_source(target.get(), ZIP_TRUNCATE, &problem.error));
    if (!archive) problem.raise("Cannot write zip archive");
    // Opening took over the one reference there was. The second keeps the target alive after the
    // archive is closed, so that the result can be read from it.
    zip_source_keep(target.get()); // the archive frees its share of it when it is closed

    const auto raise = [&archive](const std::string& name) {
        throw Error("Cannot add " + name + " to zip archive: " + zip_strerror(archive.get()));
    };
    for (const auto& [name, bytes] : files) {
        if (!isPlainPath(name)) throw Error("No plain relative path for a zip archive: " + name);
        // The bytes are not copied here but read by zip_close(), so the files must stay unchanged
        // until then.
        Owned<zip_source_t> source(zip_source_buffer(archive.get(), bytes.data(), bytes.size(), 0));
        const std::int64_t index =
            source ? zip_file_add(archive.get(), name.c_str(), source.get(), ZIP_FL_ENC_UTF_8) : -1;
        // A name that is already in the archive fails here too, as no flag allows overwriting.
        if (index < 0) raise(name);
        source.release();
        // The month starts at bit 5 with the day below it, so January 1 gives 33. A fixed date is
        // needed for equal files to give equal bytes.
        constexpr std::uint16_t firstDay = 1 << 5 | 1; // 1980-01-01, where the format's dates begin
        if (zip_file_set_dostime(archive.get(), static_cast<std::uint64_t>(index), 0, firstDay, 0) != 0) raise(name);
    }
    if (zip_close(archive.get()) != 0) raise("the files");
    // A successful close has already freed the archive. After a failed one it is still open, which
    // lets raise() ask it for the reason and its owner discard it.
    archive.release();

    zip_stat_t written;
    std::string result;
    if (zip_source_stat(target.get(), &written) == 0 && zip_source_open(target.get()) == 0) {
        result.resize(written.size);
        const auto size = zip_source_read(target.get(), result.data(), result.size());
        zip_source_close(target.get());
        if (size == static_cast<std::int64_t>(result.size())) return result;
    }
    throw Error("Cannot write zip archive");
}

} // namespace Base::Pack
