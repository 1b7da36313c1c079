// Asks where the fonts of a font scheme lie that the machine may not have.
#pragma once

#include <QObject>
#include <QVariantMap>

// A font scheme, as pages and requests know it: "font_group_id", 0 for the user's own, and "fonts". Each font has "id",
// "name", "file_url", "font_type" and "use_type".
using FontScheme = QVariantMap;

class FontAddresses : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    static bool areMissing(const FontScheme& scheme);

    // Of the whole scheme when it names no fonts, else of those whose address it lacks. Asked once; deleting this ends
    // it without a word.
    enum class Purpose { Preview, Apply }; // the service counts the latter
    void request(const FontScheme& scheme, Purpose purpose);

signals:
    void finished(const FontScheme& scheme); // completed; empty after a failure

private:
    void takeFonts(const QVariantList& fonts, bool isWhole);
    void end(bool isComplete);

    FontScheme m_scheme;
    int m_awaited = 0; // requests
};
