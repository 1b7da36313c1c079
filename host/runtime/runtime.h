// The ground the application stands on: folders, configuration, settings, log, languages, the pool of workers and the
// services built on them. The application object makes it first and destroys it last. Tests may start and stop it
// several times in one process, each time with folders of its own; there is one at a time.
#pragma once

#include <QString>
#include <QTemporaryDir>

#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

class HostConfig;

class Runtime
{
public:
    struct Options {
        QString userFolder;    // empty: PANDO_HOME, else the user's general data folder
        QString installFolder; // empty: the program's own folder
    };

    Runtime()
        : Runtime(Options())
    {
    }
    explicit Runtime(const Options& options);
    ~Runtime();
    Runtime(const Runtime&) = delete;
    Runtime& operator=(const Runtime&) = delete;

    static Runtime* instance(); // null when none runs

    HostConfig& config() { return *m_config; }

    // The one object of this type, made at first use and destroyed with the runtime, the last made first.
    // Null while the runtime ends. UI thread only.
    template<typename T, typename Make>
    T* service(Make make)
    {
        for (const auto& [type, object] : m_services) {
            if (type == typeid(T))
                return static_cast<T*>(object.get());
        }
        if (m_isEnding)
            return nullptr;
        std::shared_ptr<T> made = make();
        m_services.emplace_back(typeid(T), made);
        return made.get();
    }
    template<typename T>
    T* service()
    {
        return service<T>([] { return std::make_unique<T>(); });
    }

private:
    std::unique_ptr<HostConfig> m_config;
    std::unique_ptr<QTemporaryDir> m_temporary;
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> m_services;
    bool m_isEnding = false;
};
