#!/usr/bin/env python3
"""Paints the backdrops in content/pictures/match/arenas. The same seeds give the same pictures."""

import random
import sys
from pathlib import Path

sys.dont_write_bytecode = True

import scenery
import storm
from drawing import LEFT, RIGHT, Drawing, mix
from piers import FAR, OUTSIDE, Look, both_piers, corner, flagstones, planks, slates

FOLDER = Path(__file__).resolve().parents[2] / "content/pictures/match/arenas"

# The height and size of each bank of the sea of clouds, from the horizon to the viewer.
BANKS = [(158, 20), (186, 28), (228, 38), (286, 50), (362, 62), (456, 76), (566, 92), (690, 110), (820, 126)]


def cloud_sea(svg, rng, colours, between=None):
    """The colours run from the horizon to the viewer. What `between` draws for a row stands behind that row's bank."""
    def colour_at(share):
        place = min(share, 0.999) * (len(colours) - 1)
        return mix(colours[int(place)], colours[int(place) + 1], place % 1)

    for row, (y, size) in enumerate(BANKS):
        if between:
            between(row, y)
        share = row / len(BANKS)
        scenery.cloud_bank(svg, rng, y, size, colour_at(max(share - 0.5, 0)), colour_at(share), colour_at(share + 0.24), size * 2.4)


def harbour_quay(svg, rng):
    scenery.sky(svg, [(-160, "#14102e"), (-30, "#2c2566"), (50, "#74408e"), (110, "#dc6f86"), (160, "#ffc48a")])
    scenery.stars(svg, rng, 70, 150)
    scenery.moon(svg, 410, -70, 26, "#b9b0e0")
    svg.glow(640, 130, 420, "#ffc27a", 0.7, flatten=0.4)
    scenery.wisps(svg, rng, 0, 120, "#ffb8a6", 16)
    scenery.town(svg, rng, LEFT, 150, 158, 0.6, "#9a5590", "#84488a", lit_share=0.3)
    scenery.town(svg, rng, 1130, RIGHT, 158, 0.6, "#9a5590", "#84488a", lit_share=0.3)
    scenery.town(svg, rng, 275, 590, 90, 0.8, "#523078", "#3a2468", foundation=110)
    scenery.town(svg, rng, 700, 1010, 90, 0.8, "#523078", "#3a2468", foundation=110)
    scenery.lighthouse(svg, 1066, 160, 0.95, "#3a2468", "#c9607e")
    scenery.sky_boat(svg, 1400, 70, 0.6, -1, "#4b2f63", "#c99ab0", "#8d4a86")
    scenery.sky_boat(svg, 930, -60, 0.4, -1, "#3a2468", "#8672b4", "#5a4796")

    def boats(row, y):
        if row == 6:
            scenery.sky_boat(svg, -80, y - 70, 1.1, 1, "#6b4150", "#e3c0b4", "#5d86c4")
            scenery.sky_boat(svg, 1375, y - 90, 1.0, -1, "#6b4150", "#e3c0b4", "#c9607e")

    cloud_sea(svg, rng, ["#f9ae94", "#c56a96", "#77479a", "#44337f", "#282060", "#181340"], boats)
    both_piers(svg, rng, Look(planks, deck="#6a4a62", rim="#a8734e", pad="#2f2859"))
    for side in (-1, 1):
        for x, z in ((OUTSIDE - 0.08, FAR - 0.08), (2.3, FAR)):
            scenery.lamp_post(svg, *corner(side, x, z))


def lantern_market(svg, rng):
    lanterns = ("#ff8a5c", "#ffc95e", "#f2648a", "#ffab52")
    cloths = ("#c2455f", "#3f8a8c", "#d4813c", "#7d4fb0")
    scenery.sky(svg, [(-160, "#180d2c"), (-20, "#35164a"), (70, "#7d2a5c"), (160, "#ee8557")])
    scenery.stars(svg, rng, 40, 90)
    scenery.wisps(svg, rng, 20, 130, "#ff9d7a", 10)
    for _ in range(46):
        scenery.paper_lantern(svg, rng.uniform(LEFT, RIGHT), rng.uniform(-160, 90), rng.uniform(0.22, 0.5), rng.choice(lanterns))
    scenery.town(svg, rng, LEFT, RIGHT, 160, 0.75, "#74295a", "#571f52", lit_share=0.55)
    for i, x in enumerate(range(290, 1000, 78)):
        scenery.stall(svg, rng, x, 88, 0.86, cloths[i % 4])

    def stalls(row, y):
        if row in (3, 5, 7):
            for i, x in enumerate((-170, -60, 1340, 1450)):
                scenery.stall(svg, rng, x, y - 14 + i % 2 * 8, 0.6 + row * 0.11, cloths[(i + row) % 4])
        for _ in range(row and 5):
            x = 640 + rng.choice((-1, 1)) * rng.uniform(660, 870)
            scenery.paper_lantern(svg, x, y - rng.uniform(30, 90), 0.3 + row * 0.06, rng.choice(lanterns))

    cloud_sea(svg, rng, ["#ee8f68", "#b04a68", "#6e2c64", "#451f56", "#2b1644", "#190e30"], stalls)
    both_piers(svg, rng, Look(flagstones, deck="#6d4558", rim="#b5544a", pad="#1f3f52"))
    for side in (-1, 1):
        far = corner(side, OUTSIDE - 0.08, FAR - 0.08)
        top = (far[0], far[1] - 62)
        points = scenery.hang(svg, top, (640 + side * 60, -20), 22, 6) + scenery.hang(svg, top, (640 + side * 900, 10), 62, 9)
        for i, point in enumerate(points):
            scenery.paper_lantern(svg, *point, 0.8, lanterns[i % 4])
        scenery.lamp_post(svg, *far)


def crooked_rooftops(svg, rng):
    scenery.sky(svg, [(-160, "#0d0e2a"), (-10, "#1b2258"), (90, "#35508f"), (160, "#7fa3c4")])
    scenery.stars(svg, rng, 130, 260)
    scenery.moon(svg, 1062, 62, 50, "#bcd8ff")
    scenery.wisps(svg, rng, -20, 130, "#a9c4f0", 14)
    scenery.town(svg, rng, LEFT, RIGHT, 158, 0.7, "#425a96", "#35498a", crookedness=8, lit_share=0.25)
    scenery.town(svg, rng, 285, 990, 96, 0.95, "#262c68", "#1b1d50", crookedness=8, foundation=90)

    def houses(row, y):
        if row in (2, 4, 6, 8):
            wall, roof = mix("#35407f", "#1b1a48", row / 8), mix("#4a4a96", "#33286a", row / 8)
            for left, right in ((LEFT, 200 - row * 22), (1100 + row * 22, RIGHT)):
                scenery.town(svg, rng, left, right, y, 0.7 + row * 0.17, wall, roof, crookedness=8, lit_share=0.28, foundation=20)

    cloud_sea(svg, rng, ["#9db8dc", "#5f78b4", "#3b4690", "#282c6e", "#1b1b50", "#111034"], houses)
    both_piers(svg, rng, Look(slates, deck="#474d82", rim="#5f9c9a", pad="#3a2347"))
    for side in (-1, 1):
        outer, inner = corner(side, OUTSIDE - 0.15, FAR - 0.02), corner(side, 2.3, FAR + 0.02)
        scenery.washing(svg, (outer[0], outer[1] - 34), (inner[0], inner[1] - 48), 8, ("#d9cfe8", "#6f8fd0", "#e08a9a", "#e6c27a"))
        scenery.chimney(svg, *outer)
        scenery.lamp_post(svg, *inner)
    scenery.cat(svg, *corner(1, OUTSIDE + 0.02, FAR - 0.5))


def beacon_rock(svg, rng):
    scenery.sky(svg, [(-160, "#12182b"), (-20, "#2b3750"), (80, "#68738c"), (160, "#f4cf8c")])
    scenery.stars(svg, rng, 30, 70)
    scenery.wisps(svg, rng, -40, 120, "#d5d9e6", 26)
    svg.glow(1050, 150, 380, "#ffd98f", 0.6, flatten=0.35)
    scenery.town(svg, rng, 700, RIGHT, 158, 0.5, "#7d8198", "#676d88", lit_share=0.3)
    scenery.sky_boat(svg, 1330, 60, 0.55, -1, "#3b4059", "#b9b4b8", "#a8565f")
    for x, y, scale, mirror in ((330, 22, 0.5, 1), (372, 40, 0.36, 1), (905, 14, 0.42, -1), (1010, 58, 0.6, -1), (1190, 24, 0.4, 1)):
        scenery.gull(svg, x, y, scale, mirror)

    def rocks(row, y):
        if row == 3:
            scenery.beacon(svg, 192, y - 18, 0.74, 1)
        for at, x, scale in ((1, 1180, 0.5), (2, 1330, 0.8), (2, -60, 0.8), (4, 1410, 1.2), (5, -130, 1.4), (7, 1430, 1.9), (7, -170, 1.9)):
            if at == row:
                scenery.crag(svg, rng, x, y - 12, scale, mix("#5b627e", "#2a2f4a", row / 8), "#e9d2a4")
        for at, x, scale, lean, colour in ((4, 1215, 0.7, -9, "#c4505a"), (5, 40, 0.85, 8, "#4f8f8c"), (7, 1275, 1.2, 10, "#c4505a")):
            if at == row:
                scenery.buoy(svg, x, y - 12 - 14 * scale, scale, lean, colour)

    cloud_sea(svg, rng, ["#efcf9c", "#9c96a4", "#626a86", "#3d4463", "#262b47", "#171a30"], rocks)
    both_piers(svg, rng, Look(flagstones, deck="#5f6478", rim="#c09a5a", pad="#3a2a44"))
    for side in (-1, 1):
        for x, z in ((OUTSIDE - 0.08, FAR - 0.08), (2.3, FAR)):
            scenery.lamp_post(svg, *corner(side, x, z))
    x, y, scale, _ = corner(1, OUTSIDE - 0.6, FAR)
    scenery.gull(svg, x, y - 7, scale * 0.8, -1)


def wishing_fountain(svg, rng):
    blossoms = ("#f0a0c0", "#f6c0c8", "#e58ab8")
    scenery.sky(svg, [(-160, "#0d2436"), (-20, "#1d5a66"), (80, "#6fb49a"), (160, "#f6e6a8")])
    scenery.stars(svg, rng, 20, 60)
    scenery.moon(svg, 206, 112, 27, "#d8f5d0")
    scenery.wisps(svg, rng, -10, 120, "#e3f7d0", 16)
    scenery.town(svg, rng, LEFT, RIGHT, 158, 0.55, "#66a596", "#4f8c86", lit_share=0.25)
    for x in range(300, 1000, 58):
        scenery.blossom_tree(svg, rng, x, 88, rng.uniform(0.72, 0.95), rng.choice(blossoms))

    def gardens(row, y):
        if row == 3:
            scenery.terrace(svg, rng, 1106, 214, 0.88, "#b9a898", "#5fa86a")
            scenery.fountain(svg, 1106, 193, 0.8)
        for at, x, scale in ((1, 92, 0.6), (1, 1246, 0.6), (3, -40, 0.95), (3, 1325, 0.95), (5, 60, 1.0), (5, 1235, 1.0), (7, -140, 1.5), (7, 1430, 1.5)):
            if at == row:
                top = y - 56 * scale
                for dx in (-44, 42):
                    scenery.blossom_tree(svg, rng, x + dx * scale, top - 14 * scale, scale * 0.8, rng.choice(blossoms))
                scenery.terrace(svg, rng, x, top, scale, mix("#b9a898", "#4f5a72", row / 9), mix("#5fa86a", "#26616a", row / 9))

    cloud_sea(svg, rng, ["#e4efb8", "#8cc8a4", "#3f8f88", "#23646c", "#174650", "#0f2a3a"], gardens)
    both_piers(svg, rng, Look(flagstones, deck="#4f7470", rim="#d3b98c", pad="#4a2a4c"))
    for side in (-1, 1):
        scenery.lamp_post(svg, *corner(side, OUTSIDE - 0.08, FAR - 0.08))
        x, y, scale, _ = corner(side, 2.3, FAR)
        scenery.blossom_tree(svg, rng, x, y, scale * 0.75, blossoms[0])
    for _ in range(70):
        x, y = rng.uniform(LEFT, RIGHT), rng.uniform(-60, 840)
        if abs(x - 640) > 400 + y / 5:
            svg.fill(f"M{x:.0f} {y:.0f}q4-5 8 0q-4 4-8 0", rng.choice(blossoms), fill_opacity=0.8)


def dreadplimp_arena(svg, rng):
    scenery.sky(svg, [(-30, "#e6f5d8"), (220, "#7fb4b8")])
    radii = (240, 330, 430, 540, 660, 790, 930, 1080, 1240)
    for i, radius in enumerate(radii):
        storm.cloud_ring(svg, rng, radius, "#c6ead8", mix("#7f94bc", "#171236", (i / (len(radii) - 1)) ** 0.7))
    storm.winds(svg, rng, "#c6ead8", 30)
    for bolt in ((150, 20, 0.9, 1), (1150, -10, 1.0, -1), (-130, 190, 1.3, -1), (1440, 230, 1.2, 1), (820, -150, 0.7, 1)):
        storm.lightning(svg, *bolt)
    for x, y, scale, turn in ((60, 150, 0.7, -14), (1225, 165, 0.65, 12), (-110, 560, 1.3, 10), (1400, 600, 1.3, -12)):
        storm.wreck(svg, x, y, scale, turn)
        with svg.placed(x, y, scale, turn):
            scenery.lamp_post(svg, -22, -6, 1, 1)
    for _ in range(26):
        x = 640 + rng.choice((-1, 1)) * rng.uniform(430, 860)
        storm.plank(svg, x, rng.uniform(-140, 840), rng.uniform(0.35, 0.8), rng.uniform(-70, 70))

    both_piers(svg, rng, Look(planks, deck="#4f4c6c", rim="#7f86a8", pad="#33244f"))
    for side in (-1, 1):
        x, y, scale, mirror = corner(side, OUTSIDE - 0.08, FAR - 0.08)
        with svg.placed(x, y, turn=14):
            scenery.lamp_post(svg, 0, 0, scale, mirror)
        x, y, scale, mirror = corner(side, 2.3, FAR)
        storm.plank(svg, x, y - 16, scale, -66)
        scenery.paper_lantern(svg, x + 12, y - 38, 0.8, "#ffab52")


ARENAS = {
    "HarbourQuay": harbour_quay, "LanternMarket": lantern_market, "CrookedRooftops": crooked_rooftops,
    "BeaconRock": beacon_rock, "WishingFountain": wishing_fountain, "DreadplimpArena": dreadplimp_arena,
}

if __name__ == "__main__":
    for name, paint in ARENAS.items():
        drawing = Drawing()
        paint(drawing, random.Random(name))
        (FOLDER / f"{name}.svg").write_text(drawing.text())
