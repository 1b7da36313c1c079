// What page APIs ask of a data service whose signals they hear.
#pragma once

class IPageDataService
{
public:
    virtual ~IPageDataService() = default;
    // The page tells the user of a failed download itself.
    virtual bool pageHandlesDownloadFailure() const = 0;
};
