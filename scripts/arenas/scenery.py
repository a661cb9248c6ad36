"""What stands around the piers. Each thing is drawn upwards from its foot."""

import math

from drawing import BOTTOM, DARK_GOLD, GOLD, INK, LEFT, LIGHT_GOLD, RIGHT, TOP, line, mix, number, pair, polygon

LAMPLIGHT = "#ffb55e"


def sky(svg, stops):
    svg.fill(polygon([(LEFT, TOP), (RIGHT, TOP), (RIGHT, BOTTOM), (LEFT, BOTTOM)]), svg.gradient(stops))


def stars(svg, rng, lowest, count):
    for _ in range(count):
        x, y = rng.uniform(LEFT, RIGHT), rng.uniform(TOP, lowest)
        opacity = rng.uniform(0.4, 1) * min(1, (lowest - y) / 90)
        if rng.random() < 0.12:
            svg.fill(f"M{pair((x, y - 5))}q.6 4.4 5 5q-4.4 .6-5 5q-.6-4.4-5-5q4.4-.6 5-5", "#fff4dc", fill_opacity=opacity)
        else:
            svg.circle(x, y, rng.uniform(0.6, 1.4), "#fff4dc", fill_opacity=opacity)


def moon(svg, x, y, radius, halo):
    svg.glow(x, y, radius * 3.6, halo, 0.6)
    svg.circle(x, y, radius, "#fff1cf")
    for dx, dy, size in ((-0.35, -0.25, 0.2), (0.3, 0.3, 0.26), (0.35, -0.45, 0.11), (-0.35, 0.45, 0.1)):
        svg.circle(x + dx * radius, y + dy * radius, size * radius, "#f1d9b4")


def wisps(svg, rng, top, bottom, colour, count):
    for _ in range(count):
        x, y, length = rng.uniform(LEFT, RIGHT), rng.uniform(top, bottom), rng.uniform(60, 170)
        svg.stroke(f"M{pair((x, y))}h{length:.0f}m{-length * 0.6:.0f} 6h{length * 0.9:.0f}", colour, 6, stroke_opacity=0.22)


def cloud_bank(svg, rng, y, size, rim, lit, shade, depth):
    """A row of billows across the picture, lit along their tops."""
    x, path = LEFT - rng.uniform(0, size), ""
    start = x
    while x < RIGHT:
        width = size * rng.uniform(0.7, 1.7)
        x += width
        path += f"A{number(width * 0.58)} {number(width * 0.42)} 0 0 1 {pair((x, y + size * 0.22 * math.sin(x / size / 1.3 + y)))}"
    outline = f"M{pair((start, y))}{path}V{y + depth:.0f}H{start:.0f}Z"
    svg.fill(outline, mix(lit, rim, 0.3))
    svg.fill(outline, svg.gradient([(y - size * 0.5, mix(lit, rim, 0.1)), (y + size * 0.9, shade)]),
             transform=f"translate({number(size * 0.03)} {number(size * 0.07 + 1)})")


def windows(svg, rng, width, height, lit_share):
    lit = ""
    for row in range(int(height // 15)):
        columns = max(1, int(width // 13))
        for column in range(columns):
            if rng.random() < lit_share:
                lit += f"M{number((column - (columns - 1) / 2) * 11 - 2)} {-height + 13 + row * 14:.0f}v-5a2 2 0 0 1 4 0v5z"
    if lit:
        svg.fill(lit, "#ffd27e")


def house(svg, rng, x, y, scale, wall, roof, crookedness=2, lit_share=0.5, foundation=40):
    width, height, gable = rng.uniform(24, 42), rng.uniform(26, 56), rng.uniform(16, 30)
    half = width / 2
    with svg.placed(x, y, scale, rng.uniform(-crookedness, crookedness), rng.choice((-1, 1))):
        svg.fill(polygon([(-half + 2, foundation), (-half, -height), (half, -height), (half - 2, foundation)]), wall)
        svg.fill(f"M{half * 0.3:.0f} {-height:.0f}v{-gable * 0.9:.0f}h-1v-3h8v3h-1V{-height:.0f}z", wall)
        peak = rng.uniform(-1, 1) * crookedness
        svg.fill(f"M{pair((-half - 5, -height + 2))}Q{pair((-half * 0.35, -height - gable * 0.35))} {pair((peak, -height - gable))}"
                 f"Q{pair((half * 0.35, -height - gable * 0.35))} {pair((half + 5, -height + 2))}Z", roof)
        windows(svg, rng, width, height, lit_share)


def town(svg, rng, left, right, y, scale, wall, roof, **options):
    x = left
    while x < right:
        house(svg, rng, x, y + rng.uniform(-6, 6) * scale, scale * rng.uniform(0.85, 1.15), wall, roof, **options)
        x += rng.uniform(26, 40) * scale


def lighthouse(svg, x, y, scale, wall, band):
    with svg.placed(x, y, scale):
        svg.fill("M0-104L-330-150V-84ZM0-104L250-134V-92Z", LIGHT_GOLD, fill_opacity=0.1)
        svg.glow(0, -104, 64, LIGHT_GOLD, 0.85)
        svg.fill("M-20 30L-11-92H11L20 30Z", wall)
        svg.fill("M-13-66H13L14.4-46H-14.4ZM-16-24H16L17.5-4H-17.5Z", band)
        svg.fill("M-8-95v-18h16v18z", "#fff4dc")
        svg.fill("M-16-90v-6h32v6zM-13-112Q-4-117 0-129Q4-117 13-112Z", wall)


def sky_boat(svg, x, y, scale, mirror, hull, cloth, stripe):
    with svg.placed(x, y, scale, -3 * mirror, mirror):
        svg.stroke("M-28-4L-34-44M26-4L32-44M0-2V-36", INK, 1.4)
        svg.outlined("M-50-62L-74-84L-68-62L-74-42Z", stripe)
        svg.outlined("M-60-62C-44-98 60-100 62-62C60-26-44-28-60-62Z", cloth)
        svg.fill("M-57-62C-30-84 50-84 61-62C40-72-30-72-57-62C-30-52 40-52 61-62C50-40-30-40-57-62Z", stripe)
        svg.outlined("M-42-12Q0 0 48-16Q38 18 0 18Q-34 18-42-12Z", hull)
        svg.stroke("M-36-2Q0 9 41-5", DARK_GOLD, 2)
        svg.glow(52, -4, 26, LAMPLIGHT, 0.8)
        for centre in ((-14, 9), (0, 11), (14, 9), (52, -4)):
            svg.circle(*centre, 2.6, LIGHT_GOLD)


def lamp_post(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, mirror=mirror):
        svg.glow(0, -58, 62, LAMPLIGHT, 0.7)
        svg.outlined("M-7 2L-4-9H-2V-44H2V-9H4L7 2Z", "#3a2a55")
        svg.outlined("M-6-46L-10-67H10L6-46Z", GOLD)
        svg.fill("M-3-49L-5-64H5L3-49Z", "#fff8e4")
        svg.outlined("M-13-67Q-4-70 0-79Q4-70 13-67ZM-7-46h14v3h-14z", "#3a2a55")


def paper_lantern(svg, x, y, scale, colour):
    with svg.placed(x, y, scale):
        svg.glow(0, 11, 34, colour, 0.55)
        svg.outlined("M-5 2C-15 5-15 18-5 21H5C15 18 15 5 5 2Z", colour, 1.4)
        svg.fill("M-2 3C-8 7-8 16-2 20H2C8 16 8 7 2 3Z", mix(colour, "#fff8e4", 0.65))
        svg.fill("M-5-1h10v3h-10zM-5 21h10v2h-4v5h-2v-5h-4z", INK)


def hang(svg, start, end, sag, count):
    """Draws a cord, and returns that many points along it."""
    def at(share):
        return start[0] + (end[0] - start[0]) * share, start[1] + (end[1] - start[1]) * share + 4 * sag * share * (1 - share)

    svg.stroke(line(at(i / 12) for i in range(13)), INK, 1.6)
    return [at((i + 1) / (count + 1)) for i in range(count)]


def stall(svg, rng, x, y, scale, cloth):
    with svg.placed(x, y, scale):
        svg.fill("M-36 40V-44H36V40Z", "#2b1438")
        svg.fill("M-32-16V-44H32V-16Z", svg.gradient([(-44, "#ffd489"), (-16, "#d9744f")]))
        for i in range(6):
            svg.circle(-25 + i * 10, -18, rng.uniform(3, 5.5), rng.choice(("#8d2f52", "#b4532f", "#5b2c62")))
        svg.outlined("M-38-16h76v5h-76z", "#7b4450", 1.4)
        for i in range(7):
            top, hem = -28 + i * 8, -42 + i * 12
            svg.fill(f"M{top} -64h8L{hem + 12} -44a6 6 0 0 1-12 0Z", "#e9c3a2" if i % 2 else cloth)
        svg.fill("M-29-64Q-8-68 0-80Q8-68 29-64Z", mix(cloth, INK, 0.35))


def chimney(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, 3 * mirror, mirror):
        svg.stroke("M2-56c-12-12 10-18 0-30s8-16 4-26", "#c3cdf5", 8, stroke_opacity=0.16)
        svg.outlined("M-3-36V-52H7V-36Z", "#b06a58")
        svg.outlined("M-12 4L-13-32H13L12 4Z", "#7c4863")
        svg.fill("M4 3V-31H12L11 3Z", "#5d3556")
        svg.stroke("M-12-20H12M-12-9H12M-3-31v11M3-20v11M-4-9V3", INK, 1, stroke_opacity=0.5)
        svg.outlined("M-16-31v-7h32v7z", "#9c93c4")


def cat(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, mirror=mirror):
        svg.fill("M-9 0C-13-10-8-17-5-20C-9-23-8-28-8-34L-3-30H3L8-34C8-28 9-23 5-20C8-15 10-8 8 0Z", INK)
        svg.stroke("M-7-2C-20 0-22-10-17-16", INK, 3.4)
        svg.stroke("M-4-25h2M2-25h2", GOLD, 1.8)


def washing(svg, start, end, sag, colours):
    shapes = ("M-7 0H7L13 6L9 10L7 8V20H-7V8L-9 10L-13 6Z", "M-8 0H8L9 22H2L0 8L-2 22H-9Z", "M-3 0H3V11L8 14L6 18L-3 14Z")
    for i, (point, colour) in enumerate(zip(hang(svg, start, end, sag, len(colours)), colours)):
        with svg.placed(*point, 0.9, i * 7 % 13 - 6):
            svg.outlined(shapes[i % len(shapes)], colour, 1.4)


def crag(svg, rng, x, y, scale, colour, light):
    """A rock that stands out of the clouds."""
    with svg.placed(x, y, scale, mirror=rng.choice((-1, 1))):
        peak = rng.uniform(-62, -44)
        svg.outlined(f"M-58 30L-46-8L-30-18L-18 {peak + 12:.0f}L-2 {peak:.0f}L14-32L28-26L44-2L56 30Z", colour)
        svg.fill(f"M-2 {peak:.0f}L14-32L28-26L44-2L56 30H24L12-6L4-20Z", mix(colour, light, 0.35))
        svg.fill("M-46-8L-30-18L-22 4L-34 30H-58Z", mix(colour, INK, 0.3))
        svg.stroke("M-14-20L-8-4L-16 14M20-8L28 12", mix(colour, INK, 0.45), 1.6)


def beacon(svg, x, y, scale, mirror):
    """A great lighthouse, whose beam reaches over the whole harbour."""
    with svg.placed(x, y, scale, mirror=mirror):
        svg.fill("M6-206L2400-407V-47Z", LIGHT_GOLD, fill_opacity=0.1)
        svg.fill("M6-206L2400-332V-119Z", LIGHT_GOLD, fill_opacity=0.13)
        svg.fill("M-6-206L-800-290V-137Z", LIGHT_GOLD, fill_opacity=0.1)
        svg.glow(0, -206, 150, LIGHT_GOLD, 0.8)
        svg.outlined("M-84 26Q-70-12-34-16H38Q74-8 88 26Q40 44 0 40Q-50 44-84 26Z", "#4d5470")
        svg.fill("M10-14H38Q74-8 88 26Q60 36 30 39Q44 4 10-14Z", "#6c7391")
        svg.outlined("M-31-8L-17-174H17L31-8Q0 4-31-8Z", "#e9e0d2")
        for top, left, right in ((-148, 19.2, 22.4), (-92, 23.9, 27.2), (-40, 28.3, 30.7)):
            svg.fill(f"M{-left} {top}Q0 {top + 7} {left} {top}L{right} {top + 33}Q0 {top + 41}{-right} {top + 33}Z", "#c4505a")
        svg.fill("M-31-8L-17-174H-7L-14-3Q-24-4-31-8Z", INK, fill_opacity=0.24)
        svg.outlined("M-8-1V-20Q0-32 8-20V-1Z", "#5b3a4c")
        for height in (-68, -122):
            svg.outlined(f"M-4 {height}v-9a4 4 0 0 1 8 0v9z", "#ffd27e", 1.4)
        svg.outlined("M-27-174h54v-7h-54z", "#39415f")
        svg.stroke("M-25-181v-11M-15-181v-11M15-181v-11M25-181v-11M-27-192h54", INK, 2)
        svg.outlined("M-13-181V-226H13V-181Z", "#fff4c4")
        svg.stroke("M-5-182V-226M5-182V-226M-13-204H13", "#b9822a", 1.4)
        svg.outlined("M-19-226Q-15-246 0-252Q15-246 19-226Z", "#c4505a")
        svg.stroke("M0-252v-14", INK, 2.4)
        svg.circle(0, -267, 3.4, GOLD)


def buoy(svg, x, y, scale, lean, colour):
    with svg.placed(x, y, scale, lean):
        svg.glow(0, -58, 34, LAMPLIGHT, 0.75)
        svg.stroke("M-15-8L-5-50M15-8L5-50M-11-26H11", INK, 3)
        svg.outlined("M-6-36Q-7-48 0-48Q7-48 6-36L9-30H-9Z", DARK_GOLD, 1.6)
        svg.outlined("M-5-52h10v-11h-10z", "#ffe3a0", 1.6)
        svg.outlined("M-26-10H26L20 12Q0 18-20 12Z", colour)
        svg.fill("M-25-4H25L23 3H-23Z", "#f1e7da")


def gull(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, mirror=mirror):
        svg.fill("M-26-10Q-12-16-2-2Q8-18 26-14Q12-8 6 2Q12 4 14 7Q4 8-4 5Q-10-6-26-10Z", "#f4efe6")
        svg.fill("M-26-10Q-20-13-16-12Q-18-9-17-8ZM26-14Q20-16 16-15Q17-11 18-11Z", INK)


def blossom_tree(svg, rng, x, y, scale, colour):
    with svg.placed(x, y, scale, mirror=rng.choice((-1, 1))):
        svg.outlined("M-5 8Q-1-16-9-34L-3-38L1-26L10-40L15-36Q4-20 6 8Z", "#5b3a4c", 1.6)
        crown = "M-34-38A16 16 0 0 1-24-64A20 18 0 0 1 8-76A19 17 0 0 1 36-56A15 15 0 0 1 30-32A22 12 0 0 1-4-30A20 12 0 0 1-34-38Z"
        svg.outlined(crown, colour)
        svg.fill("M-4-66A17 15 0 0 1 30-58A14 13 0 0 1 32-42A26 20 0 0 0-4-66Z", mix(colour, "#ffffff", 0.45))
        svg.fill("M-34-38A16 16 0 0 1-30-56Q-26-38-2-36Q18-32 30-32A22 12 0 0 1-4-30A20 12 0 0 1-34-38Z", mix(colour, INK, 0.25))
        for _ in range(9):
            svg.circle(rng.uniform(-26, 28), rng.uniform(-66, -38), rng.uniform(1.2, 2.2), "#fff4dc")


def terrace(svg, rng, x, y, scale, stone, leaf):
    """A hanging garden, from which the water falls into the clouds."""
    with svg.placed(x, y, scale):
        svg.fill("M-16 0H16L20 150H-20Z", svg.gradient([(0, "#e9fbff", 0.95), (150, "#bdeef0", 0)]))
        svg.stroke("M-9 4V92M1 4V112M10 4V84", "#ffffff", 2.2, stroke_opacity=0.7)
        svg.outlined("M-76-6H76L62 20Q44 34 22 30L16 2H-16L-22 30Q-46 34-62 20Z", stone)
        svg.fill("M20 0H74L62 20Q44 34 22 30Z", mix(stone, "#fff4dc", 0.22))
        svg.outlined("M-80-14H80V-4H-80Z", mix(stone, "#fff4dc", 0.3))
        for at in range(-68, 69, 17):
            if abs(at) > 18:
                svg.outlined(f"M{at - 12}-13A12 {rng.uniform(8, 15):.0f} 0 0 1 {at + 12}-13Z", mix(leaf, "#d6f09a", rng.uniform(0, 0.35)), 1.4)


def fountain(svg, x, y, scale):
    """Three bowls, one above the other, with a lamp in the water."""
    with svg.placed(x, y, scale):
        svg.glow(0, -66, 120, "#bff7ec", 0.6)
        svg.outlined("M-10 4L-5-66H5L10 4Z", "#c9b9a8")
        for top, half, depth in ((-8, 62, 22), (-42, 40, 16), (-70, 21, 11)):
            veil = f"M{-half + 3} {top}Q{-half - 8} {top + 14} {-half - 7} {top + 34}H{half + 7}Q{half + 8} {top + 14} {half - 3} {top}Z"
            svg.fill(veil, "#d8fbf4", fill_opacity=0.32)
            svg.outlined(f"M{-half} {top}H{half}Q{half * 0.6:.0f} {top + depth} 0 {top + depth}Q{-half * 0.6:.0f} {top + depth}{-half} {top}Z", "#e0d2bd")
            svg.fill(f"M{half * 0.2:.0f} {top + 2}H{half - 4}Q{half * 0.6:.0f} {top + depth - 3} {half * 0.1:.0f} {top + depth - 2}Z", "#f6ecd9")
            svg.fill(f"M{-half + 2} {top - 3}H{half - 2}V{top + 2}H{-half + 2}Z", "#8ff0e4")
        svg.stroke("M0-72V-104M0-102Q-10-112-15-84M0-102Q10-112 15-84M0-100Q-18-118-27-76M0-100Q18-118 27-76", "#eafffb", 2.6)
        for dx, dy in ((-44, -10), (-20, -9), (30, -10), (12, -44), (-22, -43)):
            svg.circle(dx, dy, 3, GOLD, stroke=DARK_GOLD, stroke_width=1)
