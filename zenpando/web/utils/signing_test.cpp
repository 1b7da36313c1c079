#include "zenpando/web/utils/signing.h"

#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

namespace
{
const char keys[] = R"({"sign.template": "secret15chars0", "digest": "digest-key-of-32-characters-long",
                        "aes": "0123456789abcdef0123456789abcdef", "ecb": "0123456789abcdef0123456789abcdef"})";
} // namespace

TEST(Signing, textOfAValue)
{
    const QVariant null = QVariant(QString());
    const struct {
        QVariant value;
        const char* text;
    } cases[] = {
        {QVariantMap{{"b", 2}, {"a", "x"}}, "a=xb=2"},
        {QVariantMap{{"a", 1}, {"B", 2}}, "B=2a=1"},
        {QVariantMap{{"l", QVariantList{"p", "q"}}}, "l=0=p1=q"},
        {QVariantList{null, "a"}, "1=a"},
        {QVariantMap{{"d", 1.5}, {"u", 7u}, {"yes", true}, {"no", false}}, "d=no=u=yes=1"},
        {QVariantMap{{"empty", ""}, {"null", null}, {"big", Q_INT64_C(-5000000000)}}, "big=-5000000000empty="},
        {QVariantMap{{"m", QVariantMap{{"z", 1}, {"y", QVariantList{QVariantMap{{"k", "v"}}}}}}}, "m=y=0=k=vz=1"},
        {"text", "text"},
        {QVariant(), ""},
    };
    for (const auto& one : cases)
        EXPECT_EQ(signatureText(one.value), one.text);
}

TEST(Signing, signaturesDigestsAndEncryption)
{
    const TestRuntime runtime;
    writeFile(runtime.user("secrets.json"), keys);
    const QVariantMap value{{"b", 2}, {"a", "x"}};
    const QString constant = signingConstant(SigningConstant::Template);

    EXPECT_EQ(makeRequestSig(value, constant), "0c0cda367e1dc5f7216516f508429f3f");
    EXPECT_EQ(makeRequestSig(value, constant, SignatureMode::Sha256),
              "694d9689f3e311b985ba84f82fa18342b0ffac6dd2a74fcf2d8cac9fdef4e147");
    EXPECT_EQ(makeKeyedDigest("filekey-1"), "c9974083b87530f752acb7e9ab223873");
    EXPECT_EQ(makeKeyedDigest(""), "");
    EXPECT_EQ(aesEncryptWithBuiltInKey("Titel – 标题"), "ERwaAWUsjsqWcP4HasFX/qgvMj1fDBSTok7DkxGRiyk=");
    EXPECT_EQ(aesEncryptListWithBuiltInKey({"a", "Titel – 标题"}).value(1),
              "ERwaAWUsjsqWcP4HasFX/qgvMj1fDBSTok7DkxGRiyk=");
    EXPECT_EQ(aes256EcbEncryptBase64WithBuiltInKey("hello"), "pZwJZBLuy3mDACEQT4YTBw==");
    EXPECT_EQ(hmacSha1("Jefe", "what do ya want for nothing?").toHex(), "effcdf6ae5eb2fa2d27416d5f184df9c259a7c79");
}

// Nothing may go out that only looks signed or encrypted.
TEST(Signing, withoutKeysAllAnswersAreEmpty)
{
    const TestRuntime runtime;
    EXPECT_EQ(makeRequestSig(QVariantMap{{"a", "x"}}, signingConstant(SigningConstant::Template)), "");
    EXPECT_EQ(makeKeyedDigest("filekey-1"), "");
    EXPECT_EQ(aesEncryptWithBuiltInKey("text"), "");
    EXPECT_EQ(aes256EcbEncryptBase64WithBuiltInKey("text"), "");
}

TEST(Signing, sixBitText)
{
    const struct {
        const char* text;
        const char* encoded;
    } cases[] = {{"", ""}, {"a", "X1"}, {"abc", "X9sO"}, {"dm=1&ä", "arMFnOoma2"}};
    for (const auto& one : cases)
        EXPECT_EQ(encodeUtf8Radix64(one.text), one.encoded);
}
