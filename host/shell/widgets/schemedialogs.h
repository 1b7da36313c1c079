// Where the user makes colour and font schemes of his own. A confirmed dialog writes one file into the custom folder;
// the old file is only replaced then, so a cancel loses nothing.
#pragma once

#include "host/drawing/scheme.h"
#include "host/shell/widgets/dialogs.h"

#include <QComboBox>
#include <QDialog>

class KComboBoxEx : public QComboBox
{
    Q_OBJECT

public:
    using QComboBox::QComboBox;
};

// What a font list holds for each row, at FontRecordRole. Index -1, or an empty name: no online font.
struct FontDialogInfo {
    QString name;
    int index = -1;
    int kind = 0;
    int state = 0;
    float size = -1;
    int flags = 0;
    QString path;
    QString url;
    QStringList files;
    qint64 id = -1;
    QString md5;
    QString version;
};

struct FontListItemData {
    QString font;
    FontDialogInfo info;
};
Q_DECLARE_METATYPE(FontListItemData)

inline constexpr int FontRecordRole = 258;

// An entry of a gallery that stands for a scheme.
class KSchemeGalleryItem
{
public:
    static std::unique_ptr<KSchemeGalleryItem> createColorGalleryItem(const drawing::ThemeColorScheme& scheme);
    static std::unique_ptr<KSchemeGalleryItem> createFontGalleryItem(const drawing::ThemeFontScheme& scheme);

    QString text() const { return m_text; }
    void setText(const QString& text) { m_text = text; }
    const drawing::ThemeColorScheme& colors() const { return m_colors; }
    const drawing::ThemeFontScheme& fonts() const { return m_fonts; }

private:
    QString m_text;
    drawing::ThemeColorScheme m_colors;
    drawing::ThemeFontScheme m_fonts;
};

namespace dialogs
{

// The item is the path of an existing file when it is to be edited; empty makes a new scheme under a free name.
std::unique_ptr<Dialog> makeColorSchemeDialog(const QString& item, QWidget* parent);
std::unique_ptr<Dialog> makeFontSchemeDialog(const QString& item, QWidget* parent);
std::unique_ptr<Dialog> makeSchemeDialog(int number, const KSchemeGalleryItem& item, QWidget* parent);

} // namespace dialogs
