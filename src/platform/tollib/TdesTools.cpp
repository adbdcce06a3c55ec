#include "tollib/TdesTools.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

#include <algorithm>
#include <charconv>
#include <memory>

#include "rtl/Exceptions.h"

namespace {

constexpr size_t block = 8, digitsOfByte = 3;

std::string KeyOf(const AnsiString& text)
{
    unsigned char hash[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(text.Bytes().data()), text.Bytes().size(), hash);
    return {reinterpret_cast<const char*>(hash), block};
}

// Triple DES with two keys over whole blocks, chained from a zero block.
std::string Cipher(const std::string& text, const AnsiString& key1, const AnsiString& key2, bool encrypt)
{
    const auto bytes = [](auto& t) { return reinterpret_cast<const unsigned char*>(t.data()); };
    const std::string key = KeyOf(key1) + KeyOf(key2), start(block, '\0');
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string result(text.size(), '\0');
    int count = 0;
    if (!context || !EVP_CipherInit_ex(context.get(), EVP_des_ede_cbc(), nullptr, bytes(key), bytes(start), encrypt) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), 0) ||
        !EVP_CipherUpdate(context.get(), reinterpret_cast<unsigned char*>(result.data()), &count, bytes(text),
                          static_cast<int>(text.size())))
        throw Exception("Nie można zaszyfrować ani odczytać hasła: brak szyfru w systemie");
    return result;
}

// Empty when the digits are no whole blocks of bytes.
std::string BytesOf(const std::string& digits)
{
    std::string bytes;
    if (digits.size() % (block * digitsOfByte) != 0)
        return {};
    for (const char* place = digits.data(); place != digits.data() + digits.size(); place += digitsOfByte) {
        unsigned char byte = 0;
        const auto [end, error] = std::from_chars(place, place + digitsOfByte, byte);
        if (error != std::errc() || end != place + digitsOfByte)
            return {};
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

}

std::function<AnsiString(const AnsiString&, const AnsiString&, const AnsiString&)> TdesTools::OnEncrypt;
std::function<AnsiString(const AnsiString&, const AnsiString&, const AnsiString&, bool&)> TdesTools::OnDecrypt;

AnsiString TdesTools::EncryptToStr(const AnsiString& text, bool) const
{
    if (OnEncrypt)
        return OnEncrypt(text, FKey1, FKey2);
    std::string filled = text.Bytes();
    filled.resize(std::max(block, (filled.size() + block - 1) / block * block), ' ');
    AnsiString digits;
    for (const char byte : Cipher(filled, FKey1, FKey2, true))
        digits += ToText(static_cast<unsigned char>(byte), digitsOfByte);
    return digits;
}

AnsiString TdesTools::DecryptFromStr(const AnsiString& digits, bool& ok) const
{
    if (OnDecrypt)
        return OnDecrypt(digits, FKey1, FKey2, ok);
    std::string text = Cipher(BytesOf(digits.Bytes()), FKey1, FKey2, false);
    ok = !text.empty() && std::none_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < ' '; });
    if (!ok)
        return {};
    text.erase(text.find_last_not_of(' ') + 1);
    return AnsiString::FromBytes(std::move(text));
}
