// The toolkit converts and scales large pictures on several threads, and waits for them with a semaphore on its stack.
// Its own `release` still clears a bit in there after it has given the last token. By then the waiting function may
// have returned: the bit belongs to someone else's variable, or to the guard of a stack frame, and the program ends.
// This one takes its place, as this library is searched first. It touches the memory once; the bit stays set, which
// only means that later releases wake in vain.
#include <QSemaphore>

#include <linux/futex.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <climits>

static_assert(QT_VERSION >= QT_VERSION_CHECK(5, 15, 0) && QT_VERSION < QT_VERSION_CHECK(6, 0, 0) &&
                  sizeof(quintptr) == sizeof(quint64),
              "the layout of the semaphore is that of this version");

void QSemaphore::release(int n)
{
    // The low half counts tokens; the high one tokens and who waits for one, its top bit says that someone waits for
    // more.
    constexpr int bitsOfTokens = 31;
    const quintptr tokens = quint32(n);
    auto* const halves = reinterpret_cast<quint32*>(&u);
    if (u.fetchAndAddRelease(tokens << 32 | tokens) >> bitsOfTokens == 0)
        return;
    for (quint32* half : {halves, halves + 1}) // only an address to the system: nothing is read or written there
        syscall(SYS_futex, half, FUTEX_WAKE_PRIVATE, INT_MAX, nullptr, nullptr, 0);
}
