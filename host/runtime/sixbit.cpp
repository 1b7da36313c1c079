/*
 * Turns bytes into text and back by passing them through a small bit buffer: new bits enter above
 * the waiting ones, and finished groups leave at the low end.
 */
#include "host/runtime/sixbit.h"

#include <cstring>

namespace
{
constexpr char alphabet[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz-_";
constexpr unsigned SixBits = 0x3f;
} // namespace

QByteArray encodeSixBit(const QByteArray& data)
{
    QByteArray text;
    text.reserve((data.size() * 4 + 2) / 3);
    unsigned pending = 0;
    int count = 0;
    for (const char byte : data) {
        // "a" is 97: its low six bits are 33, which is X, and the 1 that remains becomes the
        // second character, so "X1".
        pending |= static_cast<unsigned char>(byte) << count;
        for (count += 8; count >= 6; count -= 6) {
            text += alphabet[pending & SixBits];
            pending >>= 6;
        }
    }
    if (count > 0)
        text += alphabet[pending];
    return text;
}

QByteArray decodeSixBit(const QByteArray& text)
{
    QByteArray data;
    data.reserve(text.size() * 3 / 4);
    unsigned pending = 0;
    int count = 0;
    for (const char character : text) {
        // strchr() would find the closing zero of the alphabet as place 64, so a zero character is
        // refused beforehand.
        const char* place = character ? std::strchr(alphabet, character) : nullptr;
        if (!place)
            return {};
        pending |= static_cast<unsigned>(place - alphabet) << count;
        count += 6;
        if (count >= 8) {
            data += static_cast<char>(pending & 0xff);
            pending >>= 8;
            count -= 8;
        }
    }
    return data; // what is left over is padding
}
