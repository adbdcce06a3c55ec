#include "tollib/LineWatch.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

class TGniazdo {
public:
    TGniazdo()
    {
        constexpr int tak = 1;
        setsockopt(Numer, SOL_SOCKET, SO_KEEPALIVE, &tak, sizeof tak);
    }
    ~TGniazdo() { close(Numer); }
    TGniazdo(const TGniazdo&) = delete;
    TGniazdo& operator=(const TGniazdo&) = delete;

    void Ustaw(int opcja, int wartosc) { setsockopt(Numer, IPPROTO_TCP, opcja, &wartosc, sizeof wartosc); }
    int Wartosc(int opcja) const
    {
        int wartosc = -1;
        socklen_t rozmiar = sizeof wartosc;
        getsockopt(Numer, IPPROTO_TCP, opcja, &wartosc, &rozmiar);
        return wartosc;
    }

private:
    const int Numer = socket(AF_INET, SOCK_STREAM, 0);
};

}    // namespace

TEST(LineWatch, TylkoNoweGniazdaBezWlasnychUstawien)
{
    const TGniazdo dawne;
    const int zwykle = dawne.Wartosc(TCP_KEEPIDLE);
    const TLineWatch straznik;
    const TGniazdo nowe;
    TGniazdo zeZrodlaDanych;
    zeZrodlaDanych.Ustaw(TCP_KEEPIDLE, 7);
    straznik.Begin();

    EXPECT_EQ(nowe.Wartosc(TCP_KEEPIDLE), 20);
    EXPECT_EQ(nowe.Wartosc(TCP_USER_TIMEOUT), 40'000);
    EXPECT_EQ(dawne.Wartosc(TCP_KEEPIDLE), zwykle);
    EXPECT_EQ(zeZrodlaDanych.Wartosc(TCP_KEEPIDLE), 7);
    EXPECT_EQ(zeZrodlaDanych.Wartosc(TCP_USER_TIMEOUT), 0);
}
