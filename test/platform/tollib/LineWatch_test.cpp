#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "wsparcie/serwery.h"

namespace {

// The servers of the tests listen on local sockets alone. Here one of them is reached over TCP, by one program at a time.
class TSiec {
public:
    explicit TSiec(const std::string& gniazdoSerwera)
    {
        constexpr int tak = 1;
        setsockopt(FNasluch, SOL_SOCKET, SO_KEEPALIVE, &tak, sizeof tak);
        sockaddr_in adres{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t rozmiar = sizeof adres;
        bind(FNasluch, reinterpret_cast<sockaddr*>(&adres), rozmiar);
        listen(FNasluch, 5);
        getsockname(FNasluch, reinterpret_cast<sockaddr*>(&adres), &rozmiar);
        Port = adres.sin_port;
        FWatek = std::thread([this, gniazdoSerwera] {
            while (Przyjete = accept(FNasluch, nullptr, nullptr), Przyjete >= 0)
                Przekazuj(gniazdoSerwera);
        });
    }
    ~TSiec()
    {
        shutdown(FNasluch, SHUT_RDWR);
        FWatek.join();
        close(FNasluch);
    }
    TSiec(const TSiec&) = delete;
    TSiec& operator=(const TSiec&) = delete;

    // The other end of the connection, which the program has open too.
    int GniazdoSterownika() const
    {
        for (int gniazdo = 0; gniazdo < 1024; ++gniazdo) {
            sockaddr_in adres{};
            socklen_t rozmiar = sizeof adres;
            if (getpeername(gniazdo, reinterpret_cast<sockaddr*>(&adres), &rozmiar) == 0 &&
                adres.sin_family == AF_INET && adres.sin_port == Port)
                return gniazdo;
        }
        return -1;
    }

    in_port_t Port = 0;              // as the network writes it
    std::atomic<int> Przyjete = -1;    // opened by another thread while the driver connects

private:
    void Przekazuj(const std::string& gniazdoSerwera) const
    {
        const int serwer = socket(AF_UNIX, SOCK_STREAM, 0);
        sockaddr_un adres{.sun_family = AF_UNIX, .sun_path = {}};
        gniazdoSerwera.copy(adres.sun_path, sizeof adres.sun_path - 1);
        connect(serwer, reinterpret_cast<sockaddr*>(&adres), sizeof adres);
        pollfd konce[] = {{Przyjete, POLLIN, 0}, {serwer, POLLIN, 0}};
        for (bool trwa = true; trwa && poll(konce, 2, -1) > 0;)
            for (int i = 0; i < 2; ++i)
                if (char bajty[4096]; trwa && konce[i].revents) {
                    const ssize_t ile = recv(konce[i].fd, bajty, sizeof bajty, 0);
                    trwa = ile > 0 && send(konce[1 - i].fd, bajty, static_cast<size_t>(ile), MSG_NOSIGNAL) == ile;
                }
        close(serwer);
        close(Przyjete);
    }

    const int FNasluch = socket(AF_INET, SOCK_STREAM, 0);
    std::thread FWatek;
};

AnsiString Limity(int gniazdo)
{
    AnsiString wynik;
    for (const int opcja : {TCP_KEEPIDLE, TCP_KEEPINTVL, TCP_KEEPCNT, TCP_USER_TIMEOUT}) {
        int wartosc = -1;
        socklen_t rozmiar = sizeof wartosc;
        getsockopt(gniazdo, IPPROTO_TCP, opcja, &wartosc, &rozmiar);
        wynik += ToText(wartosc) + " ";
    }
    return wynik;
}

class LineWatch : public TNaSerwerach {};
NA_SERWERACH(LineWatch);

}    // namespace

TEST_P(LineWatch, TylkoGniazdoSterownika)
{
    const struct {
        TSLVRodzajBazyDanych silnik;
        const char *zrodloDanych, *tekst, *limity;
    } przypadki[] = {
        {POSTGRESQL_8_0, "", "", "20 5 4 40000 "},
        {POSTGRESQL_8_0, "KeepaliveTime = 7", "", "7 5 4 40000 "},
        {POSTGRESQL_8_0, "pqopt = keepalives_count=9 options='-c geqo=off'", ";keepaliveinterval=3", "20 3 9 40000 "},
        {POSTGRESQL_8_0, "pqopt = keepalives_count=9", ";pqopt={tcp_user_timeout=30000}", "20 5 4 30000 "},
        {MYSQL, "", "", "20 5 4 40000 "},
        {MYSQL, "WRITE_TIMEOUT = 77", "", "20 5 4 40000 "},
    };
    const std::string folder = (Baza(), std::getenv("ODBCSYSINI"));
    const bool maria = GetParam() == MYSQL;
    TSiec siec(folder + (maria ? "/maria.sock" : "/.s.PGSQL.5432"));
    const int zwykle = socket(AF_INET, SOCK_STREAM, 0);
    static int numer = 0;
    for (const auto& p : przypadki) {
        if (p.silnik != GetParam())
            continue;
        const AnsiString zrodlo = "siec " + ToText(++numer);
        std::ofstream(std::getenv("ODBCINI"), std::ios::app)
            << "[" << zrodlo.Utf8() << "]\nDriver = " << (maria ? "MariaDB Unicode\nServer" : "PostgreSQL ANSI\nServername")
            << " = 127.0.0.1\nPort = " << ntohs(siec.Port) << "\nDatabase = " << Baza().Nazwa.Utf8() << "\n"
            << p.zrodloDanych << "\n";
        TMOdbcLink link;
        link.SetDataSourceName(zrodlo);
        link.OnBeforeConnect = [](auto*, AnsiString& uzytkownik, AnsiString& haslo) {
            uzytkownik = TProbnaBaza::Uzytkownik;
            haslo = TProbnaBaza::Haslo;
        };
        link.OnGetConnectString = [&](auto*, AnsiString& tekst, auto&&...) { tekst += p.tekst; };
        link.Open();
        EXPECT_EQ(Limity(siec.GniazdoSterownika()), p.limity) << p.zrodloDanych << p.tekst;
        EXPECT_EQ(Limity(siec.Przyjete), Limity(zwykle));
    }
    close(zwykle);
}
