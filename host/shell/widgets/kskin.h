// The look of the application: a light and a dark skin, and packages that add-ons bring. A package is a folder with
// "light.json" and "dark.json": class → entry → colour ("#rrggbb", "#aarrggbb"), number, or gradient stops.
#pragma once

#include <QColor>
#include <QGradient>
#include <QHash>
#include <QIcon>
#include <QJsonObject>
#include <QObject>
#include <QPalette>

class KSkin : public QObject
{
    Q_OBJECT

public:
    explicit KSkin(QObject* parent);

    QString name() const { return m_name; } // "2023_light", "2023_dark"
    bool isDark() const { return m_name.endsWith(QLatin1String("_dark")); }
    void setDark(bool dark);

    bool addSubPackage(const QString& name, const QString& path, const QString& extra = {});
    bool hasSubPackage(const QString& name) const;
    QColor color(int number) const; // numbered colours of the palette; invalid for an unknown number
    QString styleSheet() const;     // for the toolkit's own widgets in a main window
    bool isBlurOn() const { return false; }

    // Later packages first, the application's own last. Undefined when nobody has it.
    QJsonValue look(const QString& className, const QString& entry) const;
    QIcon loadIcon(const QString& name) const; // unknown: a null icon

signals:
    void skinChanged();

private:
    struct Package {
        QString name;
        QString path;
        QJsonObject light;
        QJsonObject dark;
    };
    void apply();

    QString m_name;
    QList<Package> m_packages;
    mutable QHash<QString, QIcon> m_icons; // drawn ones, by name and inks
};

// The caller's default wherever the skin has no entry.
class KDrawHelper
{
public:
    static QColor getColorFromTheme(const QString& className, const QString& entry, const QColor& otherwise = {},
                                    bool = true);
    static int getHintFromTheme(const QString& className, const QString& entry, int otherwise = 0);
    static QSize getSizeFromTheme(const QString& className, const QSize& otherwise = {}); // "width" and "height"
    static QPalette getPaletteFromTheme(const QString& className);
    static QLinearGradient getGradientFromTheme(const QString& className, const QString& entry,
                                                const QLinearGradient& otherwise = {});
    static bool isDarkSkin();
    static QString getCurrentSkinNameFromTheme();
    static QIcon loadIcon(const QString& name);

    static void drawBackGround(QPainter& painter, const QRectF& rect, const QString& className, double radius = 0);
    static void drawBackGroundPlus(QPainter& painter, const QRectF& rect, const QString& className, double radius,
                                   double borderWidth);
    static void drawText(QPainter& painter, const QRectF& rect, int flags, const QString& text,
                         const QString& className);
    static void drawShadowBorder(QPainter& painter, const QRectF& rect, double width, double radius);
    static QPainterPath getBoundPath(const QRect& rect, int radius, int corners = 0xF);
    static QPainterPath getBoundPathF(const QRectF& rect, double radius, int corners = 0xF);

    static const QString Prop_Background;
    static const QString Prop_Border;
    static const QString Prop_BorderRadius;
    static const QString Prop_Text;
    static const QString Prop_Height;
    static const QString Prop_MarginLeft;
    static const QString Prop_MarginTop;
    static const QString Prop_MarginRight;
    static const QString Prop_MarginBottom;
    static const QString Prop_RenderHints;
    static const QString Prop_ShadowBlurRadius;
};

using KDrawHelpFunc = KDrawHelper;
