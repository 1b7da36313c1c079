// All designs for the slide in a grid, by look and arrangement. The strip has handed over the slide's keys; a click
// applies a design and closes the grid.

import { Offers, matchDesigns, stateOf } from "../common/offers.js";
import { call, log, show } from "../common/page.js";
import { addStates, fillRow, onEscape } from "../common/parts.js";
import { addOffers, choicesChannel, inColors, nameOf, say, startPage, taskOf } from "./designs.js";

const designsOnPage = 100;
const find = id => document.getElementById(id);
const chosen = { look: "", arrangement: "" };

let words = {};
let list;
let offers;
let channel;
let hasFailures = false;

const fits = (tile, ...kinds) => kinds.every(kind => !chosen[kind] || tile.dataset[kind] === chosen[kind]);

// A choice that would leave nothing can't be made.
function filter() {
    const tiles = [...list.children];
    for (const tile of tiles)
        tile.hidden = !fits(tile, "look", "arrangement");
    for (const [kind, other] of [["look", "arrangement"], ["arrangement", "look"]])
        for (const button of find(`${kind}s`).children) {
            const { value } = button.dataset;
            button.disabled = Boolean(value) && !tiles.some(tile => tile.dataset[kind] === value && fits(tile, other));
        }
    show(tiles.some(tile => !tile.hidden) ? "offers" : hasFailures ? "failed" : "empty");
}

function showChoices(kind) {
    const values = new Set([...list.children].map(tile => tile.dataset[kind]));
    const entries = [{ value: "", text: words.all }, ...[...values].map(value => ({ value, text: nameOf(value) }))];
    chosen[kind] = "";
    fillRow(find(`${kind}s`), entries, "", value => {
        chosen[kind] = value;
        list.scrollTop = 0;
        filter();
    });
}

async function load() {
    const { slideObjKey, structObjKey, style, colors, pictureSize, applied } = window.host?.properties ?? {};
    const keys = { slideObjKey, structObjKey };
    show("loading");
    hasFailures = false;
    channel ??= choicesChannel(keys);
    try {
        await offers.begin(keys, pictureSize);
        for (let page = 1, more = true; more; ++page) {
            const matched = await matchDesigns("features/v2", keys, { ...style, page, pageNum: designsOnPage });
            addOffers(offers, colors ? inColors(matched.designs, colors) : matched.designs);
            more = matched.more && matched.designs.length > 0;
        }
        offers.mark([...list.children].find(tile => tile.dataset.id === applied) ?? null);
        showChoices("look");
        showChoices("arrangement");
        find("filters").hidden = offers.count === 0;
        filter();
    } catch (error) {
        log("match", error.message);
        show(stateOf(error));
    }
}

export function runFilter() {
    const close = () => call("closeCustomPane");
    list = find("offers");
    offers = new Offers(list, {
        task: design => taskOf(design, window.host.properties.taskData),
        progress: find("progress"),
        onDropped(design, error) {
            hasFailures ||= !error.refused;
            filter();
        },
        onApplying(isApplying) {
            say(isApplying ? words.applying : "");
            if (isApplying)
                channel.postMessage(list.querySelector(".applying").dataset.id);
        },
        onApplied: close,
        onProblem(what) {
            if (what === "offline" && !list.querySelector(".ready"))
                show("offline");
            else
                say(what === "offline" ? words.notArrived : words.notApplied, true);
        },
    });
    addStates(list, load);
    find("close").onclick = close;
    onEscape(close);
    startPage().then(table => {
        words = table;
        load();
    });
}
