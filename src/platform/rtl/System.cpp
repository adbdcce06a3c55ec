#include "rtl/System.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unistd.h>

#include "rtl/Exceptions.h"
#include "rtl/HiveFile.h"
#include "rtl/Seams.h"

namespace {

constexpr char mark[] = "AES256:";
constexpr int keyLength = 32, nonceLength = 12, tagLength = 16;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// AES-256-GCM in either direction. Coding writes the tag, decoding compares it: false when text or key are not the
// same.
bool Run(bool encode, std::string nonce, std::string text, std::string& tag, std::string& result)
{
    std::string key = Secrets::Get("Ochrona").Bytes();
    if (key.size() != keyLength)
        throw EFile("Ustawienie Ochrona nie ma 32 bajtów");
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* const c = context.get();
    result.resize(text.size());
    int length = 0;
    return c && EVP_CipherInit_ex(c, EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce), encode) &&
           (encode || EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_SET_TAG, tagLength, tag.data())) &&
           EVP_CipherUpdate(c, Bytes(result), &length, Bytes(text), static_cast<int>(text.size())) &&
           EVP_CipherFinal_ex(c, Bytes(result) + length, &length) &&
           (!encode || EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_GET_TAG, tagLength, tag.data()));
}

}

bool Rights::IsAdministrator() { return Seams::IsAdministrator ? Seams::IsAdministrator() : geteuid() == 0; }

AnsiString Secrets::Get(const AnsiString& name)
{
    if (Seams::Secret)
        return Seams::Secret(name);
    const std::string file = HiveFile::Folder(HKEY_LOCAL_MACHINE) + "/secrets.txt";
    const auto settings = HiveFile::Read(file);
    const AnsiString value = settings ? settings->Value("", name).Data : AnsiString();
    if (value.IsEmpty())
        throw EFile(AnsiString("Brak ustawienia ") + name + " w pliku " + AnsiString(file) +
                    (settings ? "" : " (nie można go odczytać)"));
    return value;
}

AnsiString Secrets::Protect(const AnsiString& text)
{
    if (Seams::Protect)
        return Seams::Protect(text);
    if (text.IsEmpty())
        return text;
    std::string nonce(nonceLength, '\0'), tag(tagLength, '\0'), coded;
    if (RAND_bytes(Bytes(nonce), nonceLength) != 1 || !Run(true, nonce, text.Bytes(), tag, coded))
        throw Exception("Nie można zabezpieczyć tekstu");
    return AnsiString(mark) + ToHex(AnsiString::FromBytes(nonce + coded + tag));
}

AnsiString Secrets::Unprotect(const AnsiString& text)
{
    if (Seams::Unprotect)
        return Seams::Unprotect(text);
    if (text.Find(mark) != 0)
        return text;
    AnsiString bytes;
    if (!FromHex(text.Substring(AnsiString(mark).Length()), bytes) || bytes.Length() < nonceLength + tagLength)
        return {};
    const std::string& whole = bytes.Bytes();
    const size_t end = whole.size() - tagLength;
    std::string tag = whole.substr(end), plain;
    const bool opened =
        Run(false, whole.substr(0, nonceLength), whole.substr(nonceLength, end - nonceLength), tag, plain);
    return opened ? AnsiString::FromBytes(std::move(plain)) : AnsiString();
}
