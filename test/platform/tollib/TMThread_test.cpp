#include "tollib/TMThread.h"

#include "rtl/Seams.h"
#include "wsparcie/wsparcie.h"

TEST(TMThread, RunsUntilAskedToEndAndCanStartAgain)
{
    std::atomic<int> runs{0};
    TMThread thread;
    thread.OnProcedure = [&](TMThread* self) {
        runs++;
        while (!self->GetShouldEnd())
            std::this_thread::yield();
    };
    for (int i = 0; i < 2; i++) {
        thread.SetAlive(true);
        thread.SetAlive(true);                      // already alive
        EXPECT_TRUE(thread.GetAlive());
        thread.SetAlive(false);
        thread.Join();
        EXPECT_FALSE(thread.GetAlive());
    }
    EXPECT_EQ(2, runs);
    thread.SetAlive(true);                          // and its end waits for the procedure
}

TEST(TMThread, KeepsTheErrorUntilItIsShown)
{
    AnsiString shown;
    TSubstitute display(Seams::ShowException, [&](const Exception& error) {
        shown += error.GetMessage() + "|";
        return true;
    });
    TMThread thread;
    const std::function<void(TMThread*)> procedures[] = {
        [](TMThread*) { throw EConvert("zła data"); },
        [](TMThread*) { throw 5; },
        [](TMThread*) { Abort(); },
    };
    for (const auto& procedure : procedures) {
        thread.OnProcedure = procedure;
        thread.SetAlive(true);
        thread.Join();
        EXPECT_TRUE(thread.ShowError(false));
        EXPECT_FALSE(thread.ShowError(false));
    }
    EXPECT_EQ(AnsiString("zła data|Wystąpił nieznany błąd|"), shown);
}

TEST(TMQueue, TakingAndWithdrawingNeverBothSucceed)
{
    constexpr int count = 20000;
    std::vector<int> items(count);
    TMQueue queue;
    int taken = 0, withdrawn = 0;
    TMThread taker;
    taker.OnProcedure = [&](TMThread* self) {
        while (!self->GetShouldEnd() || queue.CountAll() > 0)
            taken += queue.GetAny() != nullptr;
    };
    taker.SetAlive(true);
    for (int& item : items) {
        queue.Put(&item, 0);
        withdrawn += queue.Withdraw(&item);
    }
    taker.SetAlive(false);
    taker.Join();
    EXPECT_EQ(count, taken + withdrawn);
}

TEST(TMQueue, GivesTheOldestAndThrowsTheRestAway)
{
    int a = 0, b = 0, c = 0;
    {
        TMQueue queue;
        queue.OnDeleteData = [](void* item) { ++*static_cast<int*>(item); };
        for (int* item : {&a, &b, &c})
            queue.Put(item);
        EXPECT_EQ(&a, queue.GetAny());
        EXPECT_TRUE(queue.Withdraw(&b));
        EXPECT_FALSE(queue.Withdraw(&a));
    }
    EXPECT_EQ(std::tuple(0, 0, 1), std::tuple(a, b, c));
    EXPECT_EQ(nullptr, TMQueue().GetAny());
}
