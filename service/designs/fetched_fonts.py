"""Fonts that no machine has installed, so that clients must fetch them: free ones under names of ours, as their licence
asks of every changed copy."""

import io
import pathlib
import sys
from typing import NamedTuple

from package import Archive, md5

sys.path.append("/usr/lib/python3/dist-packages")  # for a Python that is not the distribution's own
from fontTools.ttLib import TTFont  # noqa: E402


class FetchedFont(NamedTuple):
    id: int
    family: str
    source: str
    licence: str

    def renamed(self):
        font = TTFont(self.source, recalcTimestamp=False, lazy=True)
        plain = self.family.replace(" ", "")
        names = {1: self.family, 2: "Regular", 3: plain, 4: self.family, 6: plain, 16: self.family, 17: "Regular"}
        for record in font["name"].names:
            record.string = names.get(record.nameID, record.string)
        if "CFF " in font:
            outlines = font["CFF "].cff
            outlines.fontNames = [plain]
            outlines[0].rawDict.update(FullName=self.family, FamilyName=self.family)
        font.save(data := io.BytesIO())
        return data.getvalue()

    def write(self, store):
        """Answers its entry of the catalogue. Clients take the first file of the archive for the font."""
        font = self.renamed()
        licence = pathlib.Path(self.licence).read_bytes()
        archive = Archive({f"{self.family}.ttf": font, "licence.txt": licence}).bytes()
        stem = self.family.lower().replace(" ", "-")
        files = {key: {"file": store.write(data, stem, ending), "md5": md5(data), "size": len(data)}
                 for key, ending, data in (("archive", "zip", archive), ("bare", "ttf", font))}
        return {"id": self.id, "name": self.family, **files}


ROUNDED = FetchedFont(20279001, "Pando Rounded", "/usr/share/fonts/truetype/quicksand/Quicksand-Regular.ttf",
                      "/usr/share/doc/fonts-quicksand/copyright")
ANTIQUA = FetchedFont(20279002, "Pando Antiqua", "/usr/share/fonts/opentype/ebgaramond/EBGaramond12-Regular.otf",
                      "/usr/share/doc/fonts-ebgaramond/copyright")
FETCHED_FONTS = (ROUNDED, ANTIQUA)
ROUNDED_TWIN = "Quicksand"  # installed, it stands in for it in pictures
