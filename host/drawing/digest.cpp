/*
 * Hashes into a buffer of the library's largest size, then cuts; SHA-256 itself fills 32 bytes of
 * it.
 */
#include "host/drawing/digest.h"

#include <openssl/evp.h>

namespace drawing
{

QByteArray digestOf(const QByteArray& bytes, int length)
{
    QByteArray digest(EVP_MAX_MD_SIZE, '\0');
    EVP_Digest(bytes.constData(), size_t(bytes.size()), reinterpret_cast<unsigned char*>(digest.data()), nullptr,
               EVP_sha256(), nullptr);
    return digest.left(length);
}

} // namespace drawing
