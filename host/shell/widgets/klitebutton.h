// Labels and buttons that take their looks from a theme class.
#pragma once

#include <QAbstractButton>
#include <QLabel>

class KLiteLabel : public QLabel
{
    Q_OBJECT
    Q_PROPERTY(double textOpacity READ opacity WRITE setOpacity)

public:
    explicit KLiteLabel(QWidget* parent = nullptr)
        : QLabel(parent)
    {
    }
    explicit KLiteLabel(const QString& text, QWidget* parent = nullptr)
        : QLabel(text, parent)
    {
    }

    void applyThemeClass(const QString& name);
    void setOpacity(double opacity); // 0 to 1
    double opacity() const { return m_opacity; }
    void setAutoElide(bool elide);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QString m_themeClass;
    double m_opacity = 1;
    bool m_elides = false;
};

class KLiteClickableLabel : public KLiteLabel
{
    Q_OBJECT

public:
    explicit KLiteClickableLabel(QWidget* parent = nullptr);

signals:
    void clicked();

protected:
    void mouseReleaseEvent(QMouseEvent* event) override;
};

class KLiteButton : public QAbstractButton
{
    Q_OBJECT
    Q_PROPERTY(double painterOpacity READ opacity WRITE setOpacity)

public:
    explicit KLiteButton(QWidget* parent = nullptr);
    explicit KLiteButton(const QString& text, QWidget* parent = nullptr);

    void
    applyThemeClass(const QString& name); // "KLiteButton_Status_Highlight": the one that the user most likely wants
    enum SizeType { Small = 0, Medium = 1, Large = 2 };
    void setSizeType(int type);
    void setOpacity(double opacity);
    double opacity() const { return m_opacity; }
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
    virtual void drawBackground(QPainter& painter);
    virtual void drawText(QPainter& painter);
    virtual QRect prepareTextArea() const; // where icon and text stand
    QColor themeColor(const QString& entry) const;

private:
    QString m_themeClass = QStringLiteral("KLiteButton");
    int m_sizeType = Medium;
    double m_opacity = 1;
};

class KLiteCloseButton : public KLiteButton
{
    Q_OBJECT

public:
    explicit KLiteCloseButton(QWidget* parent = nullptr);

protected:
    void drawBackground(QPainter& painter) override;
    void drawText(QPainter& painter) override;
};
