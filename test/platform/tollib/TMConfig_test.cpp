#include "tollib/TMConfig.h"

#include "rtl/Exceptions.h"
#include "wsparcie/wsparcie.h"

TEST(TMConfig, FindsParametersInAnyLetterCase)
{
    TMConfig config;
    TMCfgParam* const limit = config.Params.Add();
    limit->SetName(" Łimit\r\n");
    limit->SetAsInteger(60);
    for (int i = 0; i < 100; i++)
        config.Params.Add()->SetName(ToText(i));
    EXPECT_EQ(limit, config.FindParam("łIMIT "));
    EXPECT_EQ(AnsiString("Łimit"), limit->GetName());
    EXPECT_EQ(60, config.ParamByName("łimit")->GetAsInteger());
    EXPECT_EQ(nullptr, config.FindParam("Brak"));
    EXPECT_THROW(config.ParamByName("Brak"), Exception);
    EXPECT_THROW(limit->SetName(" \t"), Exception);
    config.Params.Delete(0);
    EXPECT_EQ(nullptr, config.FindParam("Łimit"));
    EXPECT_THROW(config.Params.GetParams(100), EIndex);
}

TEST(TMConfig, ReadsValues)
{
    TMCfgParam param;
    EXPECT_EQ(0, param.GetAsDateTime());
    EXPECT_THROW(param.GetAsInteger(), EConvert);
    param.SetValue("20240229120000");
    EXPECT_EQ(FromParts({2024, 2, 29, 12}), param.GetAsDateTime());
    param.SetValue("jutro");
    EXPECT_THROW(param.GetAsDateTime(), EConvert);
}
