// What all pages share: talking to the application, texts in the user's language, the skin, the log of "?debug".

const host = window.host;
const debug = new URLSearchParams(location.search).has("debug");

export function log(...parts) {
    if (!debug)
        return;
    let view = document.querySelector(".log");
    if (!view) {
        view = document.body.appendChild(document.createElement("pre"));
        view.className = "log";
    }
    const line = parts.map(part => (typeof part === "string" ? part : JSON.stringify(part))).join(" ");
    view.textContent += `${new Date().toISOString().slice(11, 23)} ${line}\n`;
    view.scrollTop = view.scrollHeight;
}

// Tiles that are drawn anew beneath a resting pointer say that it enters them. It shows nothing there before it moves.
let pointerAt = "";
const placeOf = event => `${event.screenX} ${event.screenY}`;
addEventListener("mousemove", event => (pointerAt = placeOf(event)), true);
for (const entering of ["pointerenter", "mouseenter"])
    addEventListener(entering, event => placeOf(event) === pointerAt && event.stopImmediatePropagation(), true);

// Calls a slot of the application; null when there is none.
export async function call(name, args = {}) {
    if (!host)
        return null;
    const answer = await host.call(name, args);
    log("call", name, args, answer);
    return answer;
}

// The application sends texts, which mostly are JSON.
export function parse(text) {
    try {
        return JSON.parse(text);
    } catch {
        return text;
    }
}

export function on(event, listener) {
    host?.on(event, text => {
        log("event", event, text);
        listener(parse(text));
    });
}

// A slot that answers later, through a function it is told the name of.
let calls = 0;
export function callLater(name, args = {}) {
    return new Promise(resolve => {
        const callback = `answer${++calls}`;
        window[callback] = text => {
            delete window[callback];
            log("answer", name, text);
            resolve(parse(text));
        };
        call(name, { ...args, callback });
    });
}

// A service of the same address as the page. Throws when it refuses, and a TypeError when it can't be reached or is
// silent for so many milliseconds.
export async function post(path, body, patience = 90000, headers = {}) {
    const silence = new AbortController();
    const timer = setTimeout(() => silence.abort(), patience);
    let reply, answer;
    try {
        reply = await fetch(path, {
            method: "POST",
            headers: { "Content-Type": "application/json", ...headers },
            body: JSON.stringify({ protocolVersion: "1.0", appId: "quarx_pc", ...body }),
            signal: silence.signal,
        });
        answer = await reply.json();
    } catch (error) {
        throw silence.signal.aborted ? new TypeError("no answer") : error;
    } finally {
        clearTimeout(timer);
    }
    log("post", path, reply.status, answer.msg ?? "");
    if (!reply.ok || answer.result !== "ok")
        throw Object.assign(new Error(answer.msg || reply.statusText), { refused: Boolean(answer.refused) });
    return answer.data;
}

// Records that the service keeps for whoever is signed in, or for this machine.
export async function getOwn(path) {
    const token = /(?:^|;\s*)sid=([^;]+)/.exec((await call("getUserInfoCookie")) ?? "")?.[1];
    const reply = await fetch(path, { headers: token ? { "X-Pop-Token": token } : {} });
    const answer = await reply.json();
    log("get", path, reply.status, answer.msg ?? "");
    if (!reply.ok || answer.result !== "ok")
        throw new Error(answer.msg || reply.statusText);
    return answer.data;
}

// A picture that doesn't arrive is asked for again, less and less often. Until then its place stays empty.
export function showPicture(picture, address) {
    let pause = 500;
    picture.addEventListener("load", () => (picture.style.visibility = ""));
    picture.addEventListener("error", () => {
        picture.style.visibility = "hidden";
        setTimeout(() => {
            if (picture.isConnected)
                picture.src = address;
        }, pause);
        pause *= 2;
    });
    picture.src = address;
}

// Shows one element of class "state", or the named content.
export function show(id) {
    for (const part of document.querySelectorAll(".state, .content"))
        part.hidden = part.id !== id;
}

// What every page may have to say. Its own texts stand over these.
const commonTexts = {
    en: {
        loading: "Loading…",
        emptyTitle: "There is nothing here yet",
        offlineTitle: "The service can't be reached",
        offlineHint: "Check your connection, then try again.",
        failedTitle: "That didn't work",
        failedHint: "Your slides are as they were.",
        retry: "Try again",
        cancel: "Cancel",
        close: "Close",
    },
    zh: {
        loading: "正在加载…",
        emptyTitle: "这里还没有内容",
        offlineTitle: "无法连接服务",
        offlineHint: "请检查网络连接，然后重试。",
        failedTitle: "操作未成功",
        failedHint: "幻灯片保持原样。",
        retry: "重试",
        cancel: "取消",
        close: "关闭",
    },
};

function takeLook(info) {
    const root = document.documentElement;
    root.classList.toggle("dark", Boolean(info?.isDark));
    for (const [name, value] of Object.entries(info?.look ?? {}))
        root.style.setProperty(`--${name}`, name === "font" ? JSON.stringify(value) : value);
}

// Fills every [data-text] from the table of the user's language, and follows the skin.
export async function start(texts) {
    const info = (await call("getAppInfo")) ?? {};
    const language = (info.language ?? navigator.language).slice(0, 2);
    const table = { ...(commonTexts[language] ?? commonTexts.en), ...(texts[language] ?? texts.en) };
    document.documentElement.lang = language;
    if (table.pageTitle)
        document.title = table.pageTitle;
    for (const part of document.querySelectorAll("[data-text]"))
        part.textContent = table[part.dataset.text] ?? "";
    takeLook(info);
    document.documentElement.classList.add("ready");
    on("skinChanged", async () => takeLook(await call("getAppInfo")));
    return table;
}
