#include "rtl/Exceptions.h"

#include "rtl/Seams.h"
#include "wsparcie/wsparcie.h"

namespace {

class EShop : public EMException {
public:
    EShop(const Exception* cause, int code) : EMException(cause, "Sklep"), FCode(code) {}
    AnsiString MacCode() const override { return ToText(FCode); }
    EShop* Clone() const override { return new EShop(nullptr, FCode); }

private:
    int FCode;
};

}

TEST(Exceptions, CauseAndTopicsOutliveTheCatchBlock)
{
    std::unique_ptr<Exception> kept;
    try {
        try {
            throw EConvert("zła liczba");
        } catch (const Exception& cause) {
            EShop error(&cause, 7);
            error.AddTopic("MODBCDRV/1", "Błąd ODBC", "[42000] składnia");
            error.AddTopic("MODBCDRV/2", "Błąd ODBC", "[01000] uwaga");
            throw error;
        }
    } catch (const Exception& error) {
        kept = error.Copy();
    }
    const auto* error = dynamic_cast<const EShop*>(kept.get());
    ASSERT_NE(nullptr, error);
    EXPECT_EQ(AnsiString("7 Sklep"), error->MacCode() + " " + error->GetMessage());
    EXPECT_NE(nullptr, dynamic_cast<const EConvert*>(error->GetCause()));
    EXPECT_STREQ("zła liczba", error->GetCause()->what());
    EXPECT_EQ(AnsiString("[01000] uwaga"), error->GetTopics(1).GetDescription());
    EXPECT_THROW(error->GetTopics(2), EIndex);
}

TEST(Exceptions, OnlyASilentEndIsNotShown)
{
    AnsiString shown;
    TSubstitute display(Seams::ShowException, [&](const Exception& error) {
        shown += error.GetMessage() + "|";
        return true;
    });
    const EAbort silent;
    const EFile loud("brak pliku");
    EMException::ShowExceptionNow(&silent);
    EMException::ShowExceptionNow(&loud);
    EMException::ShowExceptionNow(nullptr);
    EXPECT_EQ(AnsiString("brak pliku|Wystąpił nieznany błąd|"), shown);
}

TEST(Exceptions, SystemFailureNamesCallAndReason)
{
    errno = ENOENT;
    try {
        EMWin32LastError::Generate("CopyFile");
    } catch (const EMWin32LastError& error) {
        EXPECT_EQ(AnsiString("CopyFile: No such file or directory (2)"), error.GetMessage());
    }
}
