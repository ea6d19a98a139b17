#!/usr/bin/env python3
"""Makes the game's sounds from nothing but numbers, as WAV files:

    make-sounds.py FOLDER

The table at the end names them; whoever wants another sound adds a line there. Each is made by a function that returns
samples between -1 and 1, and is free in how it gets there; the tools above them are what most use. The same script
always gives the same files.
"""
import array
import math
import random
import sys
import wave
from pathlib import Path

RATE = 32000


# --- tools. Times are in seconds, pitches in hertz.

def silence(seconds):
    return [0.0] * int(seconds * RATE)


def tone(pitch, seconds, overtones=((1, 1.0),), glide=1.0):
    """A tone of several sines: (times the pitch, loudness). By its end the pitch has changed by the factor `glide`."""
    out = silence(seconds)
    for factor, loudness in overtones:
        phase = 0.0
        step = 2 * math.pi * pitch * factor / RATE
        change = glide ** (1 / len(out))
        for i in range(len(out)):
            out[i] += loudness * math.sin(phase)
            phase += step
            step *= change
    return out


def noise(seconds, seed):
    chance = random.Random(seed)
    return [chance.uniform(-1, 1) for _ in range(int(seconds * RATE))]


def band(samples, low, high):
    """Keeps what lies between two pitches, softly."""
    keep_high = 1 - math.exp(-2 * math.pi * high / RATE)
    keep_low = 1 - math.exp(-2 * math.pi * low / RATE)
    out, below_high, below_low = [], 0.0, 0.0
    for sample in samples:
        below_high += keep_high * (sample - below_high)
        below_low += keep_low * (below_high - below_low)
        out.append(below_high - below_low)
    return out


def fade(samples, attack, decay):
    """Comes within `attack`, and falls to a third in each `decay`."""
    rise = max(int(attack * RATE), 1)
    fall = math.exp(-1 / (decay * RATE))
    out, loudness = [], 1.0
    for i, sample in enumerate(samples):
        out.append(sample * loudness * min(i / rise, 1.0))
        if i >= rise:
            loudness *= fall
    return out


def add(into, samples, at=0.0, loudness=1.0):
    """Lays one sound over another, which grows if it must."""
    start = int(at * RATE)
    into.extend([0.0] * (start + len(samples) - len(into)))
    for i, sample in enumerate(samples, start):
        into[i] += sample * loudness


def loop(samples, seconds):
    """What lasts longer than the loop goes on at its beginning, so that nobody hears the seam."""
    length = int(seconds * RATE)
    out = samples[:length]
    for i, sample in enumerate(samples[length:]):
        out[i % length] += sample
    return out


# --- the sounds

def bounce(strength):
    """Leather on wood: a short deep thump, the ring of the air inside, and a slap. A weak one is all thump."""
    out = fade(tone(105, 0.35, ((1, 1.0), (1.62, 0.35)), glide=0.7), 0.002, 0.055)
    add(out, fade(tone(640, 0.2, ((1, 0.5), (1.48, 0.3))), 0.001, 0.028), loudness=0.5 * strength)
    add(out, fade(band(noise(0.08, 1), 500, 3500), 0.001, 0.010), loudness=1.1 * strength)
    return out


def catch():
    """Leather in two hands."""
    out = fade(band(noise(0.12, 10), 250, 2200), 0.001, 0.014)
    add(out, fade(tone(170, 0.12, glide=0.6), 0.001, 0.022), loudness=0.6)
    return out


def release():
    """A ball that leaves the hand: a breath of air."""
    air = band(noise(0.3, 11), 500, 2500)
    return [sample * math.sin(math.pi * i / len(air)) ** 3 for i, sample in enumerate(air)]


def net():
    """Cord that is pulled through: a rising hiss that ends in a soft snap."""
    hiss = band(noise(0.42, 2), 1800, 7000)
    length = len(hiss)
    out = [sample * math.sin(math.pi * (i / length) ** 0.6) ** 2 for i, sample in enumerate(hiss)]
    add(out, fade(band(noise(0.15, 3), 400, 2600), 0.004, 0.03), at=0.16, loudness=1.3)
    return out


def rim():
    """Iron that is struck: overtones that don't fit each other, each fading at its own pace."""
    out = silence(1.1)
    for pitch, loudness, decay in ((312, 0.8, 0.16), (523, 0.7, 0.22), (851, 0.5, 0.14), (1384, 0.35, 0.09),
                                   (2210, 0.2, 0.05)):
        add(out, fade(tone(pitch, 1.1), 0.001, decay), loudness=loudness)
    add(out, fade(band(noise(0.05, 4), 300, 5000), 0.0005, 0.008), loudness=0.8)
    return out


def whistle():
    """A referee's whistle: two close pitches, chopped by the pea that dances inside."""
    out = tone(2650, 0.62, ((1, 0.6), (1.055, 0.5), (2.02, 0.08)))
    breath = band(noise(0.62, 5), 2000, 6000)
    length = len(out)
    for i in range(length):
        seconds = i / RATE
        pea = 0.62 + 0.38 * math.sin(2 * math.pi * 38 * seconds)
        edge = min(seconds / 0.015, (length - i) / RATE / 0.05, 1.0)
        out[i] = (out[i] * pea + breath[i] * 0.12) * edge
    return out


def crowd():
    """A hall full of people, as a loop: waves of voices, each a narrow band of noise, and here and there a clap."""
    chance = random.Random(6)
    seconds = 6.0
    # What lies beyond the loop's end fades into its beginning.
    over = 0.5
    out = [sample * 0.35 * min(i / RATE / over, (seconds + over - i / RATE) / over, 1) ** 0.5
           for i, sample in enumerate(band(noise(seconds + over, 7), 250, 900))]
    for voice in range(46):
        length = chance.uniform(0.5, 1.6)
        middle = chance.uniform(380, 1500)
        shout = band(noise(length, 100 + voice), middle * 0.85, middle * 1.15)
        count = len(shout)
        shout = [sample * math.sin(math.pi * i / count) for i, sample in enumerate(shout)]
        add(out, shout, at=chance.uniform(0, seconds), loudness=chance.uniform(0.5, 1.2))
    for clap in range(70):
        hand = fade(band(noise(0.05, 200 + clap), 900, 3200), 0.001, 0.008)
        add(out, hand, at=chance.uniform(0, seconds), loudness=chance.uniform(0.1, 0.35))
    return loop(out, seconds)


def click():
    """A button: a small wooden knock that falls in pitch."""
    return fade(tone(760, 0.09, ((1, 1.0), (2.4, 0.25)), glide=0.6), 0.001, 0.018)


def swell(samples):
    """Comes and goes, softly."""
    return [sample * math.sin(math.pi * i / len(samples)) ** 2 for i, sample in enumerate(samples)]


def thud(pitch, decay, slap):
    """A weight on boards: a foot, two feet, a whole man."""
    out = fade(tone(pitch, decay * 6, glide=0.6), 0.002, decay)
    add(out, fade(band(noise(0.1, pitch), 300, 2400), 0.001, decay / 3), loudness=slap)
    return out


def squeak(pitch):
    """Rubber that grips."""
    return swell(tone(pitch, 0.11, ((1, 1.0), (2, 0.35), (3, 0.12)), glide=1.3))


def whoosh(seconds):
    """An arm, or a body, through the air."""
    return swell(band(noise(seconds, 12), 350, 1600))


def slap():
    """A flat hand that meets the ball."""
    out = fade(band(noise(0.16, 13), 600, 5000), 0.0005, 0.018)
    add(out, thud(190, 0.03, 0), loudness=0.6)
    return out


def slam():
    """Ball and hands come down on the ring, and the board shakes."""
    out = thud(70, 0.1, 1.2)
    add(out, rim(), at=0.01, loudness=0.3)
    add(out, net(), at=0.03, loudness=0.7)
    return out


def beep(pitch, seconds):
    return fade(tone(pitch, seconds, ((1, 1.0), (2, 0.2), (3, 0.1))), 0.004, seconds / 4)


def buzzer(seconds):
    """The horn of a score board: two harsh tones that beat against each other."""
    harsh = tuple((n * detune, 1 / n) for n in (1, 2, 3, 4, 5) for detune in (1, 1.012))
    out = tone(196, seconds, harsh)
    return [sample * min(i / (0.01 * RATE), (len(out) - i) / (0.06 * RATE), 1) for i, sample in enumerate(out)]


def chirp():
    """A short blow of the whistle."""
    return fade(whistle()[:int(0.25 * RATE)], 0.001, 0.09)


def voices(seconds, pitch, glide, claps):
    """Many throats at once. They rise for joy and sink for pity; hands may join in."""
    chance = random.Random(pitch)
    out = fade(band(noise(seconds, pitch), pitch, pitch * 4), 0.12, seconds / 4)
    for _ in range(9):
        throat = tone(pitch * chance.uniform(0.6, 1.3), seconds * chance.uniform(0.4, 0.7), ((1, 1.0), (2, 0.6)), glide)
        add(out, swell(throat), at=chance.uniform(0, 0.12), loudness=0.035)
    for clap in range(claps):
        at = chance.uniform(0.1, 0.9)
        add(out, fade(band(noise(0.05, 300 + clap), 900, 3200), 0.001, 0.008), at * seconds, 0.9 * (1 - at))
    return out


def tune(steps, beat):
    """Bells, one after the other: so many semitones above the middle A. The last one rings on."""
    out = []
    for place, step in enumerate(steps):
        ring = beat * (5 if place == len(steps) - 1 else 2)
        add(out, fade(tone(440 * 2 ** (step / 12), ring, ((1, 1.0), (2, 0.3), (4, 0.08))), 0.004, ring / 5), place * beat)
    return out


def call(*notes):
    """What players say to each other on a loud court: they whistle through their teeth. Each note is (pitch, glide)."""
    out = []
    for place, (pitch, glide) in enumerate(notes):
        add(out, swell(tone(pitch, 0.16, glide=glide)), place * 0.17)
    return out


def music(tempo, roots, drums):
    """Eight bars of street beat: drums, a bass that walks, and soft chords on the off-beats. `roots` are the chords, one
    a bar, small letters for minor ones."""
    beat = 60 / tempo
    names = "a a# b c c# d d# e f f# g g#".split()

    kick = fade(tone(120, 0.3, glide=0.35), 0.002, 0.08)
    snare = fade(band(noise(0.22, 8), 700, 6000), 0.001, 0.045)
    add(snare, fade(tone(190, 0.15), 0.001, 0.04), loudness=0.5)
    hat = fade(band(noise(0.06, 9), 5000, 12000), 0.001, 0.014)

    basses, chords = {}, {}
    for root in set(roots):
        step = names.index(root.lower())
        pitch = 55 * 2 ** (step / 12)
        basses[root] = fade(tone(pitch, beat * 0.9, ((1, 1.0), (2, 0.4), (3, 0.12))), 0.01, 0.25)
        sound = silence(0.5)
        for above in (0, 3 if root.islower() else 4, 7):
            # All within one octave, so that the hand stays where it is.
            add(sound, tone(220 * 2 ** ((step + above) % 12 / 12), 0.5, ((1, 0.5), (2, 0.18), (4, 0.05))))
        chords[root] = fade(sound, 0.008, 0.12)

    out = []
    for bar, root in enumerate(roots):
        start = bar * 4 * beat
        for at in (0, 1.75, 2.5):
            add(out, kick, start + at * beat, 0.9 * drums)
        for at in (1, 3):
            add(out, snare, start + at * beat, 0.55 * drums)
        for eighth in range(8):
            add(out, hat, start + eighth * beat / 2, 0.25 if eighth % 2 else 0.14)
        for at in (0, 1.5, 2.5, 3.5):
            add(out, basses[root], start + at * beat, 0.5)
        for at in (0.5, 1.5, 3.25):
            add(out, chords[root], start + at * beat, 0.16)
    return loop(out, len(roots) * 4 * beat)


# By path below "Audio/": who makes it, and how loud it is at its loudest.
SOUNDS = {
    "Misc/Bound_04": (lambda: bounce(1.0), 0.8),
    "Misc/Bound_03": (lambda: bounce(0.6), 0.55),
    "Misc/Bound_02": (lambda: bounce(0.3), 0.35),
    "Misc/Pass_01": (catch, 0.5),
    "Misc/3point_01": (release, 0.3),
    "Misc/net_01": (net, 0.6),
    "Misc/Rim_01": (rim, 0.7),
    "Misc/Whistle_01": (whistle, 0.6),
    "Misc/Crowd_01": (crowd, 0.5),
    "Misc/Whistle_02": (chirp, 0.3),
    "Misc/Step_01": (lambda: thud(130, 0.016, 0.6), 0.07),
    "Misc/Step_02": (lambda: thud(150, 0.014, 0.7), 0.06),
    "Misc/Squeak_01": (lambda: squeak(1900), 0.09),
    "Misc/Squeak_02": (lambda: squeak(2300), 0.08),
    "Misc/Land_01": (lambda: thud(95, 0.035, 0.8), 0.22),
    "Misc/Fall_01": (lambda: thud(62, 0.09, 0.9), 0.45),
    "Misc/Whoosh_01": (lambda: whoosh(0.2), 0.14),
    "Misc/Whoosh_02": (lambda: whoosh(0.5), 0.18),
    "Misc/Catch_01": (catch, 0.3),
    "Misc/Slap_01": (slap, 0.45),
    "Misc/Dunk_01": (slam, 0.5),
    "Misc/Tick_01": (lambda: beep(660, 0.16), 0.2),
    "Misc/Tick_02": (lambda: beep(990, 0.12), 0.16),
    "Misc/Go_01": (lambda: beep(1320, 0.5), 0.22),
    "Misc/Buzzer_01": (lambda: buzzer(0.5), 0.25),
    "Misc/Buzzer_02": (lambda: buzzer(1.3), 0.3),
    "Misc/Cheer_01": (lambda: voices(1.6, 420, 1.15, 24), 0.22),
    "Misc/Cheer_02": (lambda: voices(2.6, 480, 1.25, 60), 0.3),
    "Misc/Ooh_01": (lambda: voices(1.0, 300, 1.3, 0), 0.16),
    "Misc/Aww_01": (lambda: voices(1.1, 320, 0.7, 0), 0.13),
    "Misc/Chime_01": (lambda: tune((7, 12, 16), 0.08), 0.2),
    "Misc/Opening_01": (lambda: tune((0, 3, 7, 12), 0.14), 0.22),
    "Misc/Overtime_01": (lambda: tune((7, 7, 7, 10), 0.16), 0.25),
    "Misc/Win_01": (lambda: tune((3, 7, 10, 15, 10, 15), 0.14), 0.35),
    "Misc/Lose_01": (lambda: tune((7, 5, 3, 2, 0), 0.22), 0.28),
    "MatchMsg/pass": (lambda: call((1500, 1.4), (1500, 1.4)), 0.2),
    "MatchMsg/screen": (lambda: call((1300, 1), (1300, 1)), 0.2),
    "MatchMsg/lob": (lambda: call((1200, 2)), 0.2),
    "MatchMsg/move": (lambda: call((1400, 1.1), (1600, 1.1), (1800, 1.1)), 0.2),
    "MatchMsg/defence": (lambda: call((1700, 1), (1300, 1)), 0.2),
    "MatchMsg/rebound": (lambda: call((1800, 0.7), (1300, 1.5)), 0.2),
    "MatchMsg/nice": (lambda: call((1200, 1.7), (2000, 0.6)), 0.2),
    "MatchMsg/sorry": (lambda: call((1400, 0.85), (1150, 0.8)), 0.16),
    "UI/moveStar": (lambda: whoosh(0.35), 0.3),
    "UI/getStar": (lambda: tune((12, 19), 0.09), 0.35),
    "UI/lostStar": (lambda: tune((7, 1), 0.12), 0.3),
    "UI/getDan": (lambda: tune((3, 7, 10, 15, 19), 0.1), 0.4),
    "UI/lostDan": (lambda: tune((10, 6, 3, -2), 0.16), 0.3),
    "UI/screamTip": (lambda: tune((15,), 0.08), 0.25),
    "UI/screamProgress": (lambda: tune((0, 3, 5, 7, 10, 12), 0.07), 0.25),
    "UI/screamGenStar": (lambda: tune((12, 15, 19, 24), 0.07), 0.35),
    "UI/screamMoveStar": (lambda: whoosh(0.5), 0.3),
    "UI/screamProtect": (lambda: tune((7, 7, 15), 0.14), 0.35),
    "UI/Click": (click, 0.3),
    "UIBgm/Loginbgm": (lambda: music(92, "aFdE" * 2, 0.5), 0.6),
    "UIBgm/locker": (lambda: music(84, "dGCF" * 2, 0.4), 0.6),
    "UIBgm/chalk": (lambda: music(88, "CaFG" * 2, 0.4), 0.6),
    "UIBgm/tunnel": (lambda: music(100, "eeCD" * 2, 0.8), 0.6),
    "UIBgm/harbour": (lambda: music(96, "aCGd" * 2, 0.9), 0.6),
    "UIBgm/sidestep": (lambda: music(104, "dFCg" * 2, 1.0), 0.6),
    "UIBgm/lastbucket": (lambda: music(112, "aFCG" * 2, 1.0), 0.6),
    "UIBgm/BgmOverTime": (lambda: music(124, "eCDb" * 2, 1.0), 0.6),
}


def write(path, samples, loudest):
    """Loud enough, and never beyond what a file can hold."""
    factor = loudest * 32767 / max(abs(sample) for sample in samples)
    numbers = array.array("h", (round(sample * factor) for sample in samples))
    if sys.byteorder == "big":
        numbers.byteswap()
    path.parent.mkdir(parents=True, exist_ok=True)
    with wave.open(str(path), "wb") as file:
        file.setnchannels(1)
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(numbers.tobytes())


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    for name, (make, loudest) in SOUNDS.items():
        write(Path(sys.argv[1], name + ".wav"), make(), loudest)


if __name__ == "__main__":
    main()
