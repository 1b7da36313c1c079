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

    // What the page has under way is counted, so that a script can wait for it.
    let activity = 0;
    let requests = 0;
    let unpainted = 0; // the time at which a frame was asked for that hasn't come yet
    function counted(owner, name) {
        const plain = owner[name];
        owner[name] = function () {
            const ended = function () { --requests; ++activity; };
            const promise = plain.apply(this, arguments);
            ++requests;
            promise.then(ended, ended);
            return promise;
        };
    }
    counted(window, 'fetch');
    ['json', 'text', 'blob', 'arrayBuffer'].forEach(function (name) { counted(Response.prototype, name); });

    function isLoading(picture) {
        return !picture.complete && picture.loading !== 'lazy';
    }

    function isShortChange(animation) {
        return animation.playState === 'running' && animation.effect.getComputedTiming().endTime <= 500;
    }

    const host = {
        properties: {},
        call(name, args) {
            return new Promise(function (resolve) {
                const id = origin + ':' + (++lastCall);
                pending.set(id, resolve);
                ++activity;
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
        },
        work() {
            const open = [];
            if (requests > 0) open.push('requests of a page');
            if (Array.from(document.images).some(isLoading)) open.push('pictures of a page');
            if (document.getAnimations().some(isShortChange)) open.push('changes of a page');
            if (!unpainted) {
                unpainted = performance.now();
                requestAnimationFrame(function () { unpainted = 0; });
            } else if (performance.now() - unpainted < 1000) {
                open.push('painting of a page');
            }
            return { open: open, activity: activity };
        }
    };
    Object.defineProperty(window, 'host', { value: host });

    function connect() {
        new QWebChannel(qt.webChannelTransport, function (channel) {
            bridge = channel.objects.bridge;
            host.properties = JSON.parse(bridge.properties || '{}');
            bridge.propertiesChanged.connect(function (text) { host.properties = JSON.parse(text); });
            bridge.propertiesSent.connect(function (text) { host.properties = JSON.parse(text); });
            bridge.answered.connect(function (id, text) {
                const resolve = pending.get(id);
                pending.delete(id);
                ++activity;
                if (resolve) resolve(JSON.parse(text)[0]);
            });
            bridge.called.connect(function (name, text) {
                ++activity;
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
