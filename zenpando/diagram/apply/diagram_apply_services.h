// The ways in which a diagram comes to a slide.
#pragma once

#include "zenpando/diagram/apply/zentexttosmartartdataservice.h"

// The selected texts become the diagram.
class KTextToSmartArtDataService : public ZENTextToSmartArtDataService
{
    Q_OBJECT

public:
    using ZENTextToSmartArtDataService::ZENTextToSmartArtDataService;
};

// It comes in addition to what is there. Selected texts that are empty give way to it.
class KInsertSmartArtDataService : public ZENTextToSmartArtDataService
{
    Q_OBJECT

public:
    using ZENTextToSmartArtDataService::ZENTextToSmartArtDataService;

protected:
    bool needsSources() const override { return false; }
    HRESULT settle(Arrival& arrival) override;
};

// It takes the place of the selected diagram.
class KDiagramToDiagramSmartartDataService : public ZENTextToSmartArtDataService
{
    Q_OBJECT

public:
    using ZENTextToSmartArtDataService::ZENTextToSmartArtDataService;

protected:
    HRESULT settle(Arrival& arrival) override;
};

// The selected pictures become the diagram. Those that it has no place for stay.
class KPictureToDiagramDataService : public KDiagramToDiagramSmartartDataService
{
    Q_OBJECT

public:
    using KDiagramToDiagramSmartartDataService::KDiagramToDiagramSmartartDataService;

protected:
    HRESULT settle(Arrival& arrival) override;
};
