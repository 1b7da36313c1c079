// What can be chosen once the run is over: themes, colours and fonts for all slides, designs for the one that is shown.

import { lookName } from "/beautifypando/common/names.js";
import { call, callLater, log, post } from "/beautifypando/common/page.js";
import { addStates, element, fillRow, tile } from "/beautifypando/common/parts.js";

const find = id => document.getElementById(id);
const list = find("choices");
const service = { protocolVersion: "1.0", appId: "quarx_pc" };
const tabs = ["theme", "colors", "fonts", "slide"];

let words;
let tab = "theme";
let showings = 0;
let slideNumber = 1;
let change; // runs one change: (work, numbers of the slides) → answers whether it was done

const nameOf = record => lookName(record.name);
const localName = names => (document.documentElement.lang === "zh" ? names.zh : names.en);

function showState(id) {
    for (const part of document.querySelectorAll("#looks .state, #looks .content"))
        part.hidden = part.id !== id;
}

// A request of which the body is told twice, the second time encrypted.
async function postWithToken(path, body) {
    const full = { ...service, ...body };
    const token = await call("getEncryptToken", { data: JSON.stringify(full) });
    return post(path, full, 15000, { caller: "pc_windows", token: token?.result ?? token });
}

function choice(options, apply) {
    const made = tile(options);
    made.addEventListener("click", async () => {
        if (await apply())
            for (const other of list.children)
                other.setAttribute("aria-selected", other === made);
    });
    return made;
}

const wasDone = answer => answer?.result === "success";

// --- for all slides ---

async function themes() {
    const data = await call("getRecommendData");
    const answer = await post("/deliver/meta/v1/rec", { position: "AUTOAIQXRLZTMB880", offset: 0, limit: 100, ...data }, 15000);
    const isCurrent = theme => theme.id === Number(data?.theme_mb_id || data?.preview_id);
    return answer.items.map(theme => {
        const made = choice({ picture: theme.theme_mb_data.cover_pic, name: nameOf(theme) }, () =>
            change(async () => {
                const keys = { id: theme.id, rid: theme.rid, resource_key_id: theme.resource_key, timestamp: Date.now() };
                const { lists } = await postWithToken("/download/pre/v2/token/theme_mb_zt", keys);
                const templateInfo = {
                    datas: { id: theme.id, name: theme.name, rid: theme.rid, resource_key: theme.resource_key },
                    lists,
                    templateInfo: { resource_id: theme.id, resource_name: theme.name, file_type: theme.file_type },
                };
                const fonts = { lists: lists[0].extra?.font_list ?? [] };
                return wasDone(await callLater("applyTheme", { templateInfo, fonts, color: {} }));
            }));
        made.dataset.id = theme.id;
        made.setAttribute("aria-selected", isCurrent(theme));
        return made;
    });
}

async function colors() {
    const deck = await call("getThemeColor");
    const answer = await post("/proxy/smart-color/api/search/v1/list", { colors: deck?.color_scheme ?? [] }, 15000);
    return answer.records.map(record => {
        const scheme = record.colors.map(color => `#${color.replace("#", "")}`);
        const made = choice({ name: localName(record.names), className: "colors" }, () =>
            change(async () => {
                const style = record.style ?? 1;
                return (await call("applyThemeColor", { colors: { id: record.id, colors: { color_scheme: scheme }, style } })) === "success";
            }));
        const band = element("div", { className: "band" });
        for (const color of scheme.slice(4, 10)) {
            const part = element("i");
            part.style.background = color;
            band.append(part);
        }
        made.querySelector(".picture").append(band);
        return made;
    });
}

async function fonts() {
    const answer = await post("/proxy/smart-font/api/search/v1/list", {}, 15000);
    return answer.records.map(record => {
        const face = use => record.fonts.find(font => font.use_type === use)?.name ?? "";
        const made = choice({ name: localName(record.names), className: "fonts" }, () =>
            change(async () => wasDone(await callLater("applyThemeFont", { id: record.id, fonts: record.fonts }))));
        for (const [tag, use] of [["b", 3], ["span", 4]]) {
            const sample = element(tag, {}, face(use));
            sample.style.fontFamily = `"${face(use)}", "${face(use - 2)}"`;
            made.querySelector(".picture").append(sample);
        }
        return made;
    });
}

// --- for one slide ---

async function designs() {
    const index = slideNumber;
    if ((await call("getData", { index })) !== "text")
        return [];
    const slide = (await callLater("getRecognizeData", { index }))?.result;
    if (!slide)
        throw new Error("the slide was not read");
    const sealed = { encrypted_aes_key: slide.token, encrypted_slide: slide.encrypt_data, follow_user_layout: true };
    const { items } = await post("/deliver/meta/v1/rec", {
        position: "PC-SINGLE-SLIDE-BEAUTIFY",
        limit: 24,
        token: slide.token,
        encrypt_data: slide.encrypt_data,
        user_slide_info: slide.user_slide_info,
    });
    if (!items.length)
        return [];
    const previews = await post("/beautify/single/v1/preview", { ...sealed, template_sids: items.map(item => item.id) });
    return previews.items.map(preview =>
        choice({ picture: preview.thumb_url }, () =>
            change(async () => {
                const business = { ...sealed, template_sid: preview.id, theme_mb_id: slide.theme_mb_id };
                const { file_url } = await post("/download/beautify/v2/single_ppt/3", { beauty_business: business });
                return Boolean(file_url) && wasDone(await callLater("beautifySlide", { index, url: file_url, id: preview.id }));
            }, [index])));
}

const makers = { theme: themes, colors, fonts, slide: designs };

async function showTab(name = tab) {
    tab = name;
    const showing = ++showings;
    list.classList.toggle("wide", tab === "colors" || tab === "fonts");
    find("current").hidden = tab !== "slide";
    showState("loading");
    try {
        const made = await makers[tab]();
        if (showing !== showings)
            return;
        list.replaceChildren(...made);
        showState(made.length ? "choices" : "empty");
    } catch (error) {
        log("error", error.message);
        if (showing === showings)
            showState(error instanceof TypeError ? "offline" : "failed");
    }
}

export function setUp(table, changer) {
    words = table;
    change = changer;
    fillRow(find("tabs"), tabs.map(value => ({ value, text: words[value] })), tab, showTab);
    const follow = followTheme => () =>
        change(async () => wasDone(await callLater("applySingleSlideTheme", { index: slideNumber, followTheme })), [slideNumber]);
    find("plain").addEventListener("click", follow(true));
    find("original").addEventListener("click", follow(false));
}

export function addLookStates() {
    addStates(find("state"), () => showTab());
}

export function open() {
    find("offer").hidden = true;
    find("looks").hidden = false;
    showTab();
}

export function showSlide(number) {
    slideNumber = number;
    if (!find("looks").hidden && tab === "slide")
        showTab();
}
