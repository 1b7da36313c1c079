// Makes window.host before any script of the page runs. Calls made before the channel stands wait for it.
(function () {
    'use strict';
    if (window.host || window !== window.top) return;

    const listeners = new Map();
    const pending = new Map();
    const waiting = [];
    let bridge = null;
    // No answer to an earlier page may settle a call of this one.
    const origin = String(performance.timeOrigin) + Math.random();
    let lastCall = 0;

    function named(path) {
        let owner = window, value = window;
        for (const step of path.split('.')) {
            owner = value;
            value = value === undefined || value === null ? undefined : value[step];
        }
        return typeof value === 'function' ? value.bind(owner) : null;
    }

    const host = {
        properties: {},
        call(name, args) {
            return new Promise(function (resolve) {
                const id = origin + ':' + (++lastCall);
                pending.set(id, resolve);
                const text = JSON.stringify(args === undefined || args === null ? {} : args);
                const send = function () { bridge.call(id, String(name), text); };
                if (bridge) send(); else waiting.push(send);
            });
        },
        on(event, listener) {
            if (!listeners.has(event)) listeners.set(event, []);
            listeners.get(event).push(listener);
        },
        off(event, listener) {
            const all = listeners.get(event) || [];
            listeners.set(event, all.filter(function (one) { return one !== listener; }));
        }
    };
    Object.defineProperty(window, 'host', { value: host });

    function connect() {
        new QWebChannel(qt.webChannelTransport, function (channel) {
            bridge = channel.objects.bridge;
            host.properties = JSON.parse(bridge.properties || '{}');
            bridge.propertiesChanged.connect(function (text) { host.properties = JSON.parse(text); });
            bridge.answered.connect(function (id, text) {
                const resolve = pending.get(id);
                pending.delete(id);
                if (resolve) resolve(JSON.parse(text)[0]);
            });
            bridge.called.connect(function (name, text) {
                const target = named(name);
                if (target) { target(text); return; }
                (listeners.get(name) || []).slice().forEach(function (listener) { listener(text); });
            });
            waiting.splice(0).forEach(function (send) { send(); });
            bridge.connected();
        });
    }

    if (window.qt && qt.webChannelTransport) connect();
    else document.addEventListener('readystatechange', function retry() {
        if (bridge || !(window.qt && qt.webChannelTransport)) return;
        document.removeEventListener('readystatechange', retry);
        connect();
    });
})();
