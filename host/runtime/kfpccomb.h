#pragma once

#include <QMap>
#include <QString>
#include <QVariant>

#include <memory>

struct KFpccombEntry {
    enum Type { Number = 1, Text, YesNo, Object };

    QString name;
    Type type = Text;
    QVariant value;
    int status = 0;          // 0 good
    double precision = 1e-6; // whole numbers are tested against it
};

struct KFpccombBlock {
    QMap<QString, KFpccombEntry> entries;
};

// Blocks of parameters by item number.
class KFpccomb
{
public:
    static constexpr int Product = 60;

    static KFpccomb* getInstance();

    // Null for an unknown item and for any other product.
    std::shared_ptr<const KFpccombBlock> getData(int product, int item) const;
    std::shared_ptr<const KFpccombBlock> getData(int item) const { return getData(Product, item); }
};
