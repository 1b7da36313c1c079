/*
 * Finds colours, numbers and icons in the skin's JSON packages and draws backgrounds, borders and
 * shadows with them. KSkin holds the packages and the light or dark mode, and its look() is the
 * one place that decides which package answers. KDrawHelper has no state: it finds the KSkin below
 * the application object at each call and puts the caller's default where nothing fits. A change
 * of mode therefore needs no update of the helper; setDark() renews the palette, then signals, and
 * whoever paints afterwards gets the new values.
 */
#include "host/shell/widgets/kskin.h"

#include "host/runtime/settings.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QApplication>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QPainter>
#include <QPainterPath>
#include <QRegularExpression>
#include <QSvgRenderer>

const QString KDrawHelper::Prop_Background = QStringLiteral("background");
const QString KDrawHelper::Prop_Border = QStringLiteral("border");
const QString KDrawHelper::Prop_BorderRadius = QStringLiteral("border-radius");
const QString KDrawHelper::Prop_Height = QStringLiteral("height");
const QString KDrawHelper::Prop_MarginLeft = QStringLiteral("margin-left");
const QString KDrawHelper::Prop_MarginTop = QStringLiteral("margin-top");
const QString KDrawHelper::Prop_MarginRight = QStringLiteral("margin-right");
const QString KDrawHelper::Prop_MarginBottom = QStringLiteral("margin-bottom");
const QString KDrawHelper::Prop_RenderHints = QStringLiteral("render-hints");
const QString KDrawHelper::Prop_ShadowBlurRadius = QStringLiteral("shadow-blur-radius");
const QString KDrawHelper::Prop_Text = QStringLiteral("text");

namespace
{

const QString LightName = QStringLiteral("2023_light");
const QString DarkName = QStringLiteral("2023_dark");
const QString OwnFolder = QStringLiteral(":/pando/shell/skin");
constexpr int DarkestShade = 56;      // of 255, where a shadow begins
const QByteArray IconInk = "#444746"; // the colour that our icons are drawn in, replaced by the skin's

QJsonObject readJson(const QString& path)
{
    QFile file(path);
    // A file that can't be opened or parsed gives an empty object, which addSubPackage() takes for
    // a missing one.
    return file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).object() : QJsonObject();
}

const KSkin* skin()
{
    // Only a direct child of the application object is found, so the KSkin has to be created with
    // it as parent. Before that the helpers work with their defaults.
    return qApp ? qApp->findChild<KSkin*>(QString(), Qt::FindDirectChildrenOnly) : nullptr;
}

QJsonValue look(const QString& className, const QString& entry)
{
    const KSkin* current = skin();
    return current ? current->look(className, entry) : QJsonValue(QJsonValue::Undefined);
}

} // namespace

KSkin::KSkin(QObject* parent)
    : QObject(parent)
{
    // The order matters: the own package goes in first so that later ones come before it, and
    // apply() needs both the package and the name to find its colours.
    addSubPackage(QStringLiteral("pando"), OwnFolder);
    m_name = KSettings().value(QStringLiteral("skin/dark")).toBool() ? DarkName : LightName;
    apply();
}

void KSkin::setDark(bool dark)
{
    if (dark == isDark())
        return;
    // The name comes first because look() picks light or dark by it, and the signal last, so that
    // listeners already find the new palette.
    m_name = dark ? DarkName : LightName;
    KSettings().setValue(QStringLiteral("skin/dark"), dark);
    apply();
    emit skinChanged();
}

// Ordinary widgets follow through the palette; what the skin paints itself asks it each time.
void KSkin::apply()
{
    // These go through look() like all else, so a package with its own "common" entries colours
    // ordinary widgets too.
    const auto colour = [this](const char* entry) {
        return QColor(look(QStringLiteral("common"), QLatin1String(entry)).toString());
    };
    QPalette palette;
    palette.setColor(QPalette::Window, colour("window"));
    palette.setColor(QPalette::Base, colour("window"));
    palette.setColor(QPalette::AlternateBase, colour("title"));
    palette.setColor(QPalette::Button, colour("window"));
    palette.setColor(QPalette::WindowText, colour("text"));
    palette.setColor(QPalette::Text, colour("text"));
    palette.setColor(QPalette::ButtonText, colour("text"));
    palette.setColor(QPalette::PlaceholderText, colour("muted"));
    palette.setColor(QPalette::Mid, colour("line"));
    palette.setColor(
        QPalette::Highlight,
        QColor(look(QStringLiteral("CommonThemePalette"), QStringLiteral("kd-color-line-brand")).toString()));
    palette.setColor(QPalette::ToolTipBase, colour("title"));
    palette.setColor(QPalette::ToolTipText, colour("text"));
    QApplication::setPalette(palette);
}

// True means that a package of this name is there, whether added now or before; a second one with
// the same name is not read. An empty name fails.
bool KSkin::addSubPackage(const QString& name, const QString& path, const QString&)
{
    if (name.isEmpty() || hasSubPackage(name))
        return !name.isEmpty();
    const Package package{name, path, readJson(path + QStringLiteral("/light.json")),
                          readJson(path + QStringLiteral("/dark.json"))};
    // One of the two files is enough. In the mode that is missing, look() finds nothing here and
    // goes on to the next package.
    if (package.light.isEmpty() && package.dark.isEmpty())
        return false;
    // At the front, so that look() asks the newest package first.
    m_packages.prepend(package);
    return true;
}

bool KSkin::hasSubPackage(const QString& name) const
{
    return std::any_of(m_packages.begin(), m_packages.end(),
                       [&](const Package& package) { return package.name == name; });
}

QColor KSkin::color(int number) const
{
    static const QMap<int, QString> entries = {
        {0, "window"}, {1, "text"},  {2, "line"},           {3, "hover"},           {4, "pressed"},    {5, "ribbon"},
        {6, "title"},  {7, "muted"}, {16, "shadow-inside"}, {19, "shadow-outside"}, {20, "shadow-end"}};
    return QColor(look(QStringLiteral("common"), entries.value(number)).toString());
}

// "@name" stands for one of our common colours, "8dp" for pixels that grow with the screen.
QString KSkin::styleSheet() const
{
    QFile file(OwnFolder + QStringLiteral("/widgets.qss"));
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QString text = QString::fromUtf8(file.readAll());
    // The first group is a colour's name, the second a number with its sign. At a factor of 1.5
    // "8dp" becomes "12px", and "-3dp" becomes "-4px", as the fraction is cut towards zero.
    static const QRegularExpression token(QStringLiteral("@(\\w+)|(-?\\d+)dp\\b"));
    QString sheet;
    int end = 0;
    for (auto matches = token.globalMatch(text); matches.hasNext();) {
        const QRegularExpressionMatch match = matches.next();
        // end is where the previous token stopped; what lies between two tokens is copied as it
        // is.
        sheet += text.midRef(end, match.capturedStart() - end);
        // Just one of the groups is filled in a match, so an empty first one means a number.
        sheet += match.captured(1).isEmpty()
                     ? QStringLiteral("%1px").arg(int(KQUARXStyle::dpiScaled(match.captured(2).toInt())))
                     : look(QStringLiteral("common"), match.captured(1)).toString();
        end = match.capturedEnd();
    }
    return sheet + text.midRef(end);
}

// The search goes entry by entry, not class by class: a package that has only the "background" of
// a class leaves its "text" to the packages behind it. A class that is missing reads as an empty
// object and so as undefined. A JSON null is a value and ends the search.
QJsonValue KSkin::look(const QString& className, const QString& entry) const
{
    for (const Package& package : m_packages) {
        const QJsonObject& all = isDark() ? package.dark : package.light;
        const QJsonValue value = all.value(className).toObject().value(entry);
        if (!value.isUndefined())
            return value;
    }
    return QJsonValue(QJsonValue::Undefined);
}

QIcon KSkin::loadIcon(const QString& name) const
{
    const auto inkOf = [this](bool enabled) {
        return look(QStringLiteral("common"), QLatin1String(enabled ? "text" : "disabled")).toString();
    };
    // The inks are part of the key, so after a change of mode the icon is drawn anew, while coming
    // back to the former mode finds the earlier drawing.
    const QString key = name + inkOf(true) + inkOf(false);
    if (const auto it = m_icons.constFind(key); it != m_icons.cend())
        return *it;
    QFile file(QStringLiteral(":/pando/shell/icons/%1.svg").arg(name));
    // A failure isn't kept; the file is tried again at the next call.
    if (name.isEmpty() || !file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray source = file.readAll();
    QIcon icon;
    for (const bool enabled : {true, false}) {
        const QString ink = inkOf(enabled);
        // replace() works in place, so each round takes a copy of the source; otherwise the second
        // would find no IconInk left to replace. The match is by bytes, so an ink written in
        // another notation in the drawing keeps its colour.
        QSvgRenderer drawing(QByteArray(source).replace(IconInk, ink.toLatin1()));
        for (const int side : {16, 20, 24, 32, 48, 64}) {
            QPixmap picture(side, side);
            // A new pixmap has undefined content, and the drawing doesn't cover all of it.
            picture.fill(Qt::transparent);
            QPainter painter(&picture);
            drawing.render(&painter);
            // Painting has to end before the pixmap is copied into the icon.
            painter.end();
            icon.addPixmap(picture, enabled ? QIcon::Normal : QIcon::Disabled);
        }
    }
    return *m_icons.insert(key, icon);
}

QColor KDrawHelper::getColorFromTheme(const QString& className, const QString& entry, const QColor& otherwise, bool)
{
    // A missing entry, a number or a list of stops makes no valid colour here, and the caller's
    // default is used.
    const QColor color(look(className, entry).toString());
    return color.isValid() ? color : otherwise;
}

int KDrawHelper::getHintFromTheme(const QString& className, const QString& entry, int otherwise)
{
    const QJsonValue value = look(className, entry);
    // Only a JSON number counts; a text such as "12" gives the default.
    return value.isDouble() ? value.toInt() : otherwise;
}

// Each side falls back by itself: with only "height" 24 in the skin, a default of 80 × 20 becomes
// 80 × 24.
QSize KDrawHelper::getSizeFromTheme(const QString& className, const QSize& otherwise)
{
    return {getHintFromTheme(className, QStringLiteral("width"), otherwise.width()),
            getHintFromTheme(className, Prop_Height, otherwise.height())};
}

QPalette KDrawHelper::getPaletteFromTheme(const QString& className)
{
    // Starting from the application's palette keeps the roles that the class has no say in.
    QPalette palette = QApplication::palette();
    palette.setColor(QPalette::Window, getColorFromTheme(className, Prop_Background, palette.color(QPalette::Window)));
    palette.setColor(QPalette::WindowText,
                     getColorFromTheme(className, Prop_Text, palette.color(QPalette::WindowText)));
    return palette;
}

QLinearGradient KDrawHelper::getGradientFromTheme(const QString& className, const QString& entry,
                                                  const QLinearGradient& otherwise)
{
    const QJsonArray stops = look(className, entry).toArray();
    if (stops.isEmpty())
        return otherwise;
    // In this mode 0 to 1 is the painted shape's own width, so the gradient fits a shape of any
    // size and runs from left to right.
    QLinearGradient gradient(0, 0, 1, 0);
    gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
    // The colours are spread evenly: three lie at 0, 0.5 and 1. A single one goes to 0, as the
    // division would be by zero.
    for (int i = 0; i < stops.size(); ++i)
        gradient.setColorAt(stops.size() > 1 ? double(i) / (stops.size() - 1) : 0, QColor(stops[i].toString()));
    return gradient;
}

bool KDrawHelper::isDarkSkin()
{
    const KSkin* current = skin();
    // Without a skin the answer is light.
    return current && current->isDark();
}

QString KDrawHelper::getCurrentSkinNameFromTheme()
{
    const KSkin* current = skin();
    return current ? current->name() : QString();
}

QIcon KDrawHelper::loadIcon(const QString& name)
{
    const KSkin* current = skin();
    return current ? current->loadIcon(name) : QIcon();
}

void KDrawHelper::drawBackGround(QPainter& painter, const QRectF& rect, const QString& className, double radius)
{
    painter.fillPath(getBoundPathF(rect, radius),
                     getColorFromTheme(className, Prop_Background, QApplication::palette().color(QPalette::Window)));
}

void KDrawHelper::drawBackGroundPlus(QPainter& painter, const QRectF& rect, const QString& className, double radius,
                                     double borderWidth)
{
    drawBackGround(painter, rect, className, radius);
    // Qt still draws a thin line with a pen of width 0, so no border has to mean no stroke.
    if (borderWidth <= 0)
        return;
    // A pen lies half on each side of its path. Moving the path in by half, 1 for a border of 2,
    // keeps the whole border within rect.
    const double half = borderWidth / 2;
    painter.strokePath(
        getBoundPathF(rect.adjusted(half, half, -half, -half), radius),
        QPen(getColorFromTheme(className, Prop_Border, QApplication::palette().color(QPalette::Mid)), borderWidth));
}

void KDrawHelper::drawText(QPainter& painter, const QRectF& rect, int flags, const QString& text,
                           const QString& className)
{
    // The painter keeps this pen after the call.
    painter.setPen(getColorFromTheme(className, Prop_Text, QApplication::palette().color(QPalette::WindowText)));
    painter.drawText(rect, flags, text);
}

// Lays filled shapes over each other, the largest first. They cover rect itself too, so what casts
// the shadow is to be painted afterwards.
void KDrawHelper::drawShadowBorder(QPainter& painter, const QRectF& rect, double width, double radius)
{
    painter.save();
    painter.setPen(Qt::NoPen);
    // At least one ring, even for a width below 1; the divisions below rely on it.
    const int rings = qMax(1, int(width));
    // With a width of 4 the shapes reach out 4, 3, 2 and 1 with opacities 6, 11, 17 and 22. The
    // outermost edge shows only 6, while next to rect all four add up to about 56.
    for (int ring = rings; ring > 0; --ring) {
        const double grow = width * ring / rings;
        // The rings lie on top of each other; together they come to the darkest shade.
        painter.setBrush(QColor(0, 0, 0, qRound(2.0 * DarkestShade * (rings - ring + 1) / (rings * (rings + 1)))));
        painter.drawPath(getBoundPathF(rect.adjusted(-grow, -grow, grow, grow), radius + grow));
    }
    painter.restore();
}

QPainterPath KDrawHelper::getBoundPath(const QRect& rect, int radius, int corners)
{
    // As a QRectF the right edge is left plus width, whereas QRect::right() is one less.
    return getBoundPathF(rect, radius, corners);
}

// Corners: 1 top left, 2 top right, 4 bottom right, 8 bottom left are rounded.
QPainterPath KDrawHelper::getBoundPathF(const QRectF& rect, double radius, int corners)
{
    // Limited to half the shorter side, or arcs would overlap: 100 × 20 with a radius of 16 gets
    // 10.
    const double r = qMin(radius, qMin(rect.width(), rect.height()) / 2);
    // A corner whose bit is not set gets 0, and its two edges meet in a point.
    const auto round = [&](int corner) { return corners & corner ? r : 0.0; };
    QPainterPath path;
    // Clockwise from the top left. Qt counts angles against the clock from three o'clock, so each
    // corner turns by -90; the top right one goes from 90 to 0.
    path.moveTo(rect.left() + round(1), rect.top());
    path.lineTo(rect.right() - round(2), rect.top());
    path.arcTo(rect.right() - 2 * round(2), rect.top(), 2 * round(2), 2 * round(2), 90, -90);
    path.lineTo(rect.right(), rect.bottom() - round(4));
    path.arcTo(rect.right() - 2 * round(4), rect.bottom() - 2 * round(4), 2 * round(4), 2 * round(4), 0, -90);
    path.lineTo(rect.left() + round(8), rect.bottom());
    path.arcTo(rect.left(), rect.bottom() - 2 * round(8), 2 * round(8), 2 * round(8), 270, -90);
    path.lineTo(rect.left(), rect.top() + round(1));
    path.arcTo(rect.left(), rect.top(), 2 * round(1), 2 * round(1), 180, -90);
    path.closeSubpath();
    return path;
}
