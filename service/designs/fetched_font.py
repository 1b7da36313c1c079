"""A font that no machine has installed, so that clients must fetch it: a free one under a name of ours, as its licence
asks of every changed copy."""

import io
import pathlib
import sys

from package import Archive, md5

sys.path.append("/usr/lib/python3/dist-packages")  # for a Python that is not the distribution's own
from fontTools.ttLib import TTFont  # noqa: E402

FAMILY = "Pando Rounded"
INSTALLED_TWIN = "Quicksand"  # stands in for it in pictures
ID = 20279001
SOURCE = "/usr/share/fonts/truetype/quicksand/Quicksand-Regular.ttf"
LICENCE = "/usr/share/doc/fonts-quicksand/copyright"


def renamed():
    font = TTFont(SOURCE, recalcTimestamp=False, lazy=True)
    plain = FAMILY.replace(" ", "")
    names = {1: FAMILY, 2: "Regular", 3: plain, 4: FAMILY, 6: plain, 16: FAMILY, 17: "Regular"}
    for record in font["name"].names:
        record.string = names.get(record.nameID, record.string)
    font.save(data := io.BytesIO())
    return data.getvalue()


def write_font(store):
    """Answers its entry of the catalogue. Clients take the first file of the archive for the font."""
    font = renamed()
    archive = Archive({f"{FAMILY}.ttf": font, "licence.txt": pathlib.Path(LICENCE).read_bytes()}).bytes()
    files = {key: {"file": store.write(data, "font-rounded", ending), "md5": md5(data), "size": len(data)}
             for key, ending, data in (("archive", "zip", archive), ("bare", "ttf", font))}
    return {"id": ID, "name": FAMILY, **files}
