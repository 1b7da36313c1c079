"""The eight looks. Each has colours, fonts, a way to draw the parts of the kit, and arrangements of its own.

Panels are painted with tx2 or an accent and carry text in bg1, so that a slide stays readable in any other theme."""

from .grove import Grove
from .harbour import Harbour
from .ink import Ink
from .midnight import Midnight
from .orchid import Orchid
from .plain import Plain
from .slate import Slate
from .sunrise import Sunrise
from .terracotta import Terracotta

LOOKS = [Harbour(), Terracotta(), Midnight(), Grove(), Ink(), Sunrise(), Slate(), Orchid()]
PLAIN = Plain()

for number, look in enumerate([PLAIN, *LOOKS], 20260000):
    look.number = number
