// A field for plain text with a placeholder and a greatest length. What is typed or pasted beyond it is cut.
#pragma once

#include <QTextEdit>

class KTextEdit : public QTextEdit
{
    Q_OBJECT
public:
    explicit KTextEdit(QWidget* parent = nullptr);
    void setMaxTextCount(int count) { m_most = count; } // characters; 0: any number

private:
    void cut();
    int m_most = 0;
};
