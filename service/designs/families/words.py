"""What words mean: Chinese ones in English, from words/glossary.txt and the names that the locale data has in both, and for
English ones the words of the icons that mean the same or something broader."""

import collections
import json
import pathlib
import re
from xml.etree import ElementTree

from icon_shapes import icons

LOCALES = pathlib.Path("/usr/share/unicode/cldr/common")
WORDNET = pathlib.Path("/usr/share/wordnet")
HAN = re.compile("^[\u4e00-\u9fff]{2,}$")
SENSES = 2  # of a word that count; the usual ones come first
NAMES = {"main": ("territory", "language", "month", "day", "currency/displayName"), "annotations": ("annotation",)}


def names_in(language, folder, tag):
    found = {}

    def visit(node, path):
        path = f"{path}/{node.tag}[{sorted(node.attrib.items())}]"
        if f"/{tag.split('/')[-1]}[" in path[path.rfind("/"):] and tag.split("/")[0] in path and node.text \
                and (folder == "main" or node.get("type") == "tts"):
            found.setdefault(path, node.text.strip())
        for child in node:
            visit(child, path)

    visit(ElementTree.parse(LOCALES / folder / f"{language}.xml").getroot(), "")
    return found


def locale_names():
    pairs = {}
    for folder, tags in NAMES.items():
        for tag in tags:
            english = names_in("en", folder, tag)
            for path, chinese in names_in("zh", folder, tag).items():
                name = english.get(path, "")
                if HAN.match(chinese) and re.match(r"^[A-Za-z][A-Za-z' -]+$", name):
                    pairs.setdefault(chinese, name)
    return pairs


def own_glossary():
    text = (pathlib.Path(__file__).parents[1] / "words" / "glossary.txt").read_text()
    entries = [entry.strip().partition(" ") for entry in re.split("[;\n]", text) if entry.strip()]
    return {chinese: english for chinese, _, english in entries}


class Dictionary:
    """The nouns of the distribution's dictionary. Verbs have too many meanings."""

    def __init__(self):
        self.sets = {}  # number -> (words, broader sets)
        self.senses = collections.defaultdict(list)  # word -> its sets, the usual ones first
        for line in (WORDNET / "data.noun").read_text().splitlines():
            if line.startswith(" "):
                continue
            fields = line.split(" | ")[0].split()
            count = int(fields[3], 16)
            links = fields[5 + 2 * count:]
            words = [word.lower() for word in fields[4:4 + 2 * count:2]]
            self.sets[fields[0]] = words, [links[i + 1] for i in range(len(links) - 1) if links[i] == "@"]
        for line in (WORDNET / "index.noun").read_text().splitlines():
            if not line.startswith(" "):
                fields = line.split()
                self.senses[fields[0]] = fields[-int(fields[2]):][:SENSES]

    def related(self, known):
        """For each word the known ones that share a sense with it, and those that are the next broader term."""
        usual = collections.defaultdict(set)
        for word in known:
            for sense in self.senses.get(word, ()):
                usual[sense].add(word)
        for word, senses in self.senses.items():
            if "_" in word or not word.isalpha():
                continue
            alike = [other for sense in senses for other in sorted(usual.get(sense, ())) if other != word]
            broader = [other for sense in senses[:1] for above in self.sets[sense][1] for other in sorted(usual.get(above, ()))
                       if other != word]
            if alike or broader:
                yield word, list(dict.fromkeys(alike))[:4], list(dict.fromkeys(broader))[:4]


def make(store):
    glossary = {**locale_names(), **own_glossary()}
    # A name of two words would lead astray: "fountain pen".
    topics = {icon.name: sorted({glossary.get(word, word).lower() for word in icon.words.split()}) for icon in icons().values()}
    topics = {name: [word for word in words if re.match("^[a-z]+$", word)] for name, words in topics.items()}
    known = {word for name, words in topics.items() for word in (*name.split("-"), *words)}
    related = {word: [alike, broader] for word, alike, broader in Dictionary().related(known)}
    irregular = {}
    for kind in ("noun", "verb"):
        for line in (WORDNET / f"{kind}.exc").read_text().splitlines():
            form, base = line.split()[:2]
            if "_" not in form and (base in related or base in known):
                irregular.setdefault(form, base)
    store.write_as("words.json", json.dumps({"glossary": glossary, "related": related, "irregular": irregular, "topics": topics},
                                            ensure_ascii=False, separators=(",", ":")).encode())
