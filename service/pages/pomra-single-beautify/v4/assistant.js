// The assistant: a card for each way to beautify.

import { call, on, show } from "/beautifypando/common/page.js";
import { element } from "/beautifypando/common/parts.js";

const icons = {
    slide: "M4 5h16v11H4zM9 20h6M12 16v4M9 9.500l1.500 1 1.500-2.500 1.500 2.500 1.500-1",
    designs: "M4 5h16v14H4zM14 5v14M16.500 8.500h1.500M16.500 12h1.500M16.500 15.500h1.500",
    deck: "M7 4h13v9H7zM4 8v9h13M9 20h6",
    theme: "M12 4a8 8 0 1 0 0 16c1.500 0 1.500-1.500 1-2.500-.8-1.500.5-2.500 2-2.500h2c2 0 3-1 3-3 0-4.500-3.500-8-8-8zM8 10.500v.01M11 8v.01M15 8.500v.01",
    wand: "M5 19L15 9M17 7l1-1M14 4v2M20 10h-2M18.500 13.500l-1-1M10.500 5.500l1 1",
    object: "M5 5h6v6H5zM16.500 5.200l3 5.800h-6zM8 13.500a3 3 0 1 0 .01 0zM14 14h5v5h-5z",
};

const groups = [
    ["thisSlide", [
        { slot: "oneKeyBeautifySingleSlide", text: "designSlide", icon: "wand", needsSlide: true },
        { slot: "turnToSingleBeautify", text: "chooseDesign", icon: "designs", needsSlide: true },
    ]],
    ["wholeDeck", [
        { slot: "oneKeyChangeTheme", text: "newTheme", icon: "theme", needsSlide: true },
        { slot: "turnToChangeTheme", text: "chooseTheme", icon: "slide" },
        { slot: "turnToFullTextBeautify", text: "beautifyDeck", icon: "deck", needsSlide: true, feature: "AiFullBeautify" },
    ]],
    ["objectsTitle", ["Picture", "SmartDiagram", "Table", "Chart", "WordArt", "TextBox"].map((feature, featureType) =>
        ({ slot: "turnToPomraFeaturePage", args: { featureType }, feature, icon: "object", needsSlide: true }))],
];

const find = id => document.getElementById(id);

export function build(body) {
    const loading = element("section", { id: "loading", className: "state" }, element("div", { className: "spinner" }));
    body.append(loading, element("main", { id: "cards", className: "content", hidden: true }),
        element("footer", { hidden: true }, element("p", { id: "message" })));
    find("message").setAttribute("role", "status");
}

function icon(name) {
    const picture = document.createElementNS("http://www.w3.org/2000/svg", "svg");
    picture.setAttribute("viewBox", "0 0 24 24");
    const path = document.createElementNS("http://www.w3.org/2000/svg", "path");
    path.setAttribute("d", icons[name]);
    picture.append(path);
    return picture;
}

export async function run(words) {
    let hasSlides = true;
    let isNormalView = true;

    const say = text => {
        find("message").textContent = text;
        document.querySelector("footer").hidden = !text;
    };

    function showAvailable() {
        for (const card of document.querySelectorAll(".needs-slide"))
            card.disabled = !hasSlides || !isNormalView;
        say(!hasSlides ? words.noSlides : !isNormalView ? words.wrongView : "");
    }

    function cardOf({ slot, args, text, feature, icon: name, needsSlide }) {
        const title = words[text] ?? words.objects[feature];
        const card = element("button", { id: text ?? feature, className: needsSlide ? "card needs-slide" : "card" }, icon(name),
            element("span", {}, element("strong", {}, title), element("span", {}, words[`${text}Hint`] ?? "")));
        card.addEventListener("click", async () => {
            const answer = await call(slot, args);
            say(answer?.is_ok === false ? words.notOpened : "");
        });
        return card;
    }

    on("slideStateChange", state => {
        hasSlides = Number(state) === 1;
        showAvailable();
    });
    on("viewTypeChanged", type => {
        isNormalView = Number(type) === 1;
        showAvailable();
    });

    const supported = (await call("getCommandSupport")) ?? [];
    for (const [title, entries] of groups) {
        const cards = entries.filter(entry => !entry.feature || supported.includes(entry.feature)).map(cardOf);
        if (cards.length > 0)
            find("cards").append(element("h2", {}, words[title]), ...cards);
    }
    show("cards");
    call("webLoadFinish");
    call("showView");
    call("onScriptReady");
}
