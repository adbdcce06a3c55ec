#include <cstdlib>

#include "rtl/Seams.h"
#include "vcl/Application.h"
#include "wsparcie/okna/TDriver.h"
#include "wsparcie/okna/TVirtualClock.h"

namespace {

class TWindowEnvironment : public testing::Environment {
    void SetUp() override
    {
        setenv("FONTCONFIG_FILE", OKNA_FONTS, 1);
        setenv("QT_QPA_PLATFORM", "offscreen", 0);  // another value runs the same tests on a real screen
        Seams::ScreenSize = [](int& width, int& height) {
            width = 1920;
            height = 1080;
        };
        TVirtualClock::Start();
    }

    // Until then Qt's list of widgets would hide forgotten ones from a search for leaks.
    void TearDown() override { Application.Stop(); }
};

}

testing::Environment* NewWindowEnvironment() { return new TWindowEnvironment; }
