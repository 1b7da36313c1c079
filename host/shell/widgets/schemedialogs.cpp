/*
 * Edits colour and font schemes and saves them as XML files in the folder for custom themes.
 * SchemeDialog has what both kinds share: the window, the name, the checks and the path of the
 * saved file. A derived class adds its rows, then calls finishLayout() so that name and buttons
 * come below them, and supplies write(). The Save button and a queued answer both go through
 * confirm(), which sets the path only once the file is written. The functions at the end choose
 * the scheme and the name to start with.
 */
#include "host/shell/widgets/schemedialogs.h"

#include "host/drawing/themefiles.h"
#include "host/runtime/language.h"
#include "host/runtime/localpaths.h"
#include "host/shell/widgets/kcolorcombobox.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/text/fontlibrary.h"
#include "host/text/fonts.h"

#include <QColorDialog>
#include <QDialogButtonBox>
#include <QDir>
#include <QFileInfo>
#include <QFormLayout>
#include <QGridLayout>
#include <QLineEdit>
#include <QPushButton>

namespace
{

const QString Suffix = QStringLiteral(".xml");

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text, text);
}

QString freeName(bool colors)
{
    // With "Custom 1.xml" and "Custom 2.xml" in the folder the answer is "Custom 3". The word is
    // translated, so another language counts from 1 again.
    const QDir folder(drawing::SimpleThemeParse::customThemePath(colors));
    int number = 1;
    while (folder.exists(translated("Custom") + QStringLiteral(" %1").arg(number) + Suffix))
        ++number;
    return translated("Custom") + QStringLiteral(" %1").arg(number);
}

// Wraps a QDialog rather than being one, so that callers see only the dialogs::Dialog interface
// and exec() can answer without a window.
class SchemeDialog : public dialogs::Dialog
{
public:
    SchemeDialog(bool colors, const QString& name, QWidget* parent)
        : m_box(new QDialog(parent))
        , m_colors(colors)
        , m_name(new QLineEdit(name))
        , m_formerName(name)
    {
        m_rows = new QFormLayout(m_box);
        auto* buttons = new QDialogButtonBox(QDialogButtonBox::Save | QDialogButtonBox::Cancel);
        QObject::connect(buttons, &QDialogButtonBox::accepted, m_box, [this] { confirm(); });
        QObject::connect(buttons, &QDialogButtonBox::rejected, m_box, &QDialog::reject);
        m_buttons = buttons;
    }
    // The window takes the rows and their widgets with it.
    ~SchemeDialog() override { delete m_box; }

    int exec() override
    {
        // A queued answer confirms or cancels without showing anything; a text is the name to save under.
        QString name = m_name->text();
        const int queued = takeDialogAnswer(&name);
        if (queued >= 0) {
            m_name->setText(name);
            if (queued == 1)
                confirm();
            // The window never ran, so its result says nothing; confirm() may have refused the
            // name, and only a path shows that the file was saved.
            return m_path.isEmpty() ? 0 : 1;
        }
        return m_box->exec() == QDialog::Accepted ? 1 : 0;
    }
    QWidget* widget() override { return m_box; }
    QString path() const override { return m_path; }

protected:
    // Called by confirm() with the trimmed name and the full path; false keeps the window open
    // after a message.
    virtual bool write(const QString& name, const QString& path) = 0;

    void finishLayout()
    {
        m_rows->addRow(translated("Name"), m_name);
        m_rows->addRow(m_buttons);
    }
    QDialog* box() const { return m_box; }
    QFormLayout* rows() const { return m_rows; }

private:
    // Each early return leaves the window open, so that the user can choose another name or
    // cancel.
    void confirm()
    {
        const QString name = m_name->text().trimmed();
        const QString folder = drawing::SimpleThemeParse::customThemePath(m_colors);
        // mkpath() stands last, so a name that is refused creates no folder. It also succeeds when
        // the folder is there already.
        if (name.isEmpty() || !LocalPaths::plainName(name + Suffix) || !QDir().mkpath(folder)) {
            showMessageBox(translated("This name can't be used."), BoxNote, m_box);
            return;
        }
        const QString path = folder + name + Suffix;
        // Saving under the name the dialog opened with replaces the file without a question.
        // Opened as "Sea", it asks only if the name was changed to, say, "Sky" and "Sky.xml"
        // exists.
        if (name != m_formerName && QFileInfo::exists(path) &&
            showMessageBox(translated("There is a scheme \"%1\" already. Replace it?").arg(name), BoxQuestion, m_box) !=
                AnswerYes)
            return;
        if (!write(name, path)) {
            showMessageBox(translated("The scheme can't be saved."), BoxNote, m_box);
            return;
        }
        // Set before accept(), so that path() is filled by the time exec() returns.
        m_path = path;
        m_box->accept();
    }

    QDialog* m_box;
    QFormLayout* m_rows;
    QWidget* m_buttons;
    bool m_colors;
    QLineEdit* m_name;
    QString m_formerName;
    QString m_path;
};

class ColorDialog : public SchemeDialog
{
public:
    ColorDialog(const drawing::ThemeColorScheme& scheme, const QString& name, QWidget* parent)
        : SchemeDialog(true, name, parent)
        , m_scheme(scheme.count() == drawing::ThemeColorScheme::fullCount ? scheme
                                                                          : drawing::ThemeColorScheme::standard())
    {
        box()->setWindowTitle(translated("Theme Colors"));
        for (int slot = 0; slot < drawing::ThemeColorScheme::fullCount; ++slot) {
            auto* button = new QPushButton;
            show(*button, slot);
            // The button and slot are captured by value, because the loop's variables are gone
            // when the click comes. The scheme is changed at once, but only in this dialog's copy;
            // cancelling the window drops it.
            QObject::connect(button, &QPushButton::clicked, box(), [this, button, slot] {
                const QColor color = QColorDialog::getColor(QColor(m_scheme.getColor(slot).toRgb(nullptr)), box());
                // The colour dialog returns an invalid colour when it is cancelled, and the slot
                // keeps what it had.
                if (color.isValid())
                    m_scheme.setColor(slot, drawing::Color::fromQColor(color));
                show(*button, slot);
            });
            rows()->addRow(schemeColorName(slot), button);
        }
        finishLayout();
    }

protected:
    bool write(const QString& name, const QString& path) override
    {
        // The name inside the scheme follows the one of the file.
        m_scheme.setName(name);
        return drawing::SimpleThemeExport::exportColorScheme(m_scheme, path);
    }

private:
    void show(QPushButton& button, int slot) const
    {
        // At a factor of 1.5 the sample is 72 × 24 pixels. The icon size has to be set as well, or
        // the button would shrink the sample to its default.
        QPixmap sample(int(KQUARXStyle::dpiScaled(48)), int(KQUARXStyle::dpiScaled(16)));
        sample.fill(QColor(m_scheme.getColor(slot).toRgb(nullptr)));
        button.setIcon(sample);
        button.setIconSize(sample.size());
    }

    drawing::ThemeColorScheme m_scheme;
};

class FontDialog : public SchemeDialog
{
public:
    FontDialog(const drawing::ThemeFontScheme& scheme, const QString& name, QWidget* parent)
        : SchemeDialog(false, name, parent)
        , m_scheme(scheme)
    {
        box()->setWindowTitle(translated("Theme Fonts"));
        // Add-ons read the four lists by these names.
        m_majorAsian = add("Heading font, East Asian", "asianFontCombo", scheme.majorFont(), text::Script::EastAsian);
        m_majorLatin = add("Heading font, Latin", "latinFontCombo", scheme.majorFont(), text::Script::Latin);
        m_minorAsian =
            add("Body font, East Asian", "minorAsianFontComboBox", scheme.minorFont(), text::Script::EastAsian);
        m_minorLatin = add("Body font, Latin", "minorLatinFontComboBox", scheme.minorFont(), text::Script::Latin);
        finishLayout();
    }

protected:
    bool write(const QString& name, const QString& path) override
    {
        // The collection comes in as a copy and only two of its fonts are replaced, so whatever
        // else it holds is kept.
        const auto collect = [](drawing::FontCollection fonts, const KComboBoxEx& latin, const KComboBoxEx& asian) {
            fonts.setLatinFont(latin.currentText());
            fonts.setEastAsianFont(asian.currentText());
            return fonts;
        };
        m_scheme.setMajorFont(collect(m_scheme.majorFont(), *m_majorLatin, *m_majorAsian));
        m_scheme.setMinorFont(collect(m_scheme.minorFont(), *m_minorLatin, *m_minorAsian));
        m_scheme.setName(name);
        addRecentFontNames({m_majorLatin->currentText(), m_majorAsian->currentText(), m_minorLatin->currentText(),
                            m_minorAsian->currentText()});
        return drawing::SimpleThemeExport::exportFontScheme(m_scheme, path);
    }

private:
    // Makes one editable font list, selects the scheme's font for the script and adds the row. The
    // returned pointer is for reading the choice in write(); the window owns the list.
    KComboBoxEx* add(const char* label, const char* property, const drawing::FontCollection& chosen,
                     text::Script script)
    {
        auto* fonts = new KComboBoxEx;
        fonts->setEditable(true);
        for (const FontFamilyInfo& family : installedFontFamilies()) {
            if (!family.isListable)
                continue;
            fonts->addItem(family.faceName);
            // The record goes to the entry just added, which is the last one.
            fonts->setItemData(fonts->count() - 1, QVariant::fromValue(FontListItemData{family.faceName, {}}),
                               FontRecordRole);
        }
        QString current = script == text::Script::Latin ? chosen.latinFont() : chosen.eastAsianFont();
        // A scheme that names no font for this script shows the one used in its place, and saving
        // writes that name into the scheme.
        if (current.isEmpty())
            current = text::familyFor({}, script);
        // A font that isn't installed gives index -1, which empties the field. The text therefore
        // comes second, so that the scheme's font is still shown and saved.
        fonts->setCurrentIndex(fonts->findText(current));
        fonts->setCurrentText(current);
        // Stored as QWidget*, so it has to be read back as that type.
        box()->setProperty(property, QVariant::fromValue<QWidget*>(fonts));
        rows()->addRow(translated(label), fonts);
        return fonts;
    }

    drawing::ThemeFontScheme m_scheme;
    KComboBoxEx* m_majorAsian;
    KComboBoxEx* m_majorLatin;
    KComboBoxEx* m_minorAsian;
    KComboBoxEx* m_minorLatin;
};

} // namespace

// Only the colours are filled; the item's fonts stay at their default, and the other way round
// below.
std::unique_ptr<KSchemeGalleryItem> KSchemeGalleryItem::createColorGalleryItem(const drawing::ThemeColorScheme& scheme)
{
    auto item = std::make_unique<KSchemeGalleryItem>();
    item->m_text = scheme.name();
    item->m_colors = scheme;
    return item;
}

std::unique_ptr<KSchemeGalleryItem> KSchemeGalleryItem::createFontGalleryItem(const drawing::ThemeFontScheme& scheme)
{
    auto item = std::make_unique<KSchemeGalleryItem>();
    item->m_text = scheme.name();
    item->m_fonts = scheme;
    return item;
}

std::unique_ptr<dialogs::Dialog> dialogs::makeColorSchemeDialog(const QString& item, QWidget* parent)
{
    // No path means a new scheme under a free name.
    if (item.isEmpty())
        return std::make_unique<ColorDialog>(drawing::ThemeColorScheme(), freeName(true), parent);
    const auto scheme = drawing::SimpleThemeParse::readColorScheme(item);
    // The name comes from the file, not from the scheme in it, and keeps inner dots: "My.Blue.xml"
    // gives "My.Blue". As the former name it lets confirm() replace that same file without asking.
    // A file that can't be read gives null, which callers have to check for.
    return scheme ? std::make_unique<ColorDialog>(*scheme, QFileInfo(item).completeBaseName(), parent) : nullptr;
}

std::unique_ptr<dialogs::Dialog> dialogs::makeFontSchemeDialog(const QString& item, QWidget* parent)
{
    if (item.isEmpty())
        return std::make_unique<FontDialog>(drawing::ThemeFontScheme(), freeName(false), parent);
    const auto scheme = drawing::SimpleThemeParse::readFontScheme(item);
    return scheme ? std::make_unique<FontDialog>(*scheme, QFileInfo(item).completeBaseName(), parent) : nullptr;
}

// The number decides which half of the item is read, and any other number gives null. The dialog
// works on its own copy, so the item may go away before it.
std::unique_ptr<dialogs::Dialog> dialogs::makeSchemeDialog(int number, const KSchemeGalleryItem& item, QWidget* parent)
{
    if (number == ColorScheme)
        return std::make_unique<ColorDialog>(item.colors(), item.text(), parent);
    if (number == FontScheme)
        return std::make_unique<FontDialog>(item.fonts(), item.text(), parent);
    return nullptr;
}
