#!/usr/bin/env python3
"""Makes content/fonts from Debian's font packages.

Needs: fonts-dosis fonts-noto-core fonts-noto-extra fonts-noto-cjk fonts-noto-color-emoji libharfbuzz-bin.
Every file ends in .ttf whatever its outlines are, because the game asks for fonts by name plus that ending.
"""
import shutil
import subprocess
import tempfile
from pathlib import Path

SYSTEM = Path("/usr/share/fonts")
NOTO = SYSTEM / "truetype/noto"
TARGET = Path(__file__).resolve().parents[2] / "content/fonts"

# Latin with Vietnamese, Greek, Cyrillic, punctuation, currencies and the signs of running text.
EUROPEAN = "20-36F,370-52F,1E00-1EFF,2000-206F,20A0-20BF,2100-214F,2190-21FF,2212,25A0-25FF,FFFD"


def characters_of(encoding):
    """All that an old national character set can write."""
    return "".join(chr(code) for code in range(0x20, 0x10000) if chr(code).encode(encoding, "ignore"))


def cut(source, name, *options):
    subprocess.run(
        ["hb-subset", "--no-hinting", "--name-IDs=*", f"--output-file={TARGET / name}.ttf", *options, source],
        check=True,
    )


def cut_asian(face, name, text):
    with tempfile.NamedTemporaryFile("w", encoding="utf-8") as wanted:
        wanted.write(text)
        wanted.flush()
        cut(
            SYSTEM / "opentype/noto/NotoSansCJK-Bold.ttc",
            name,
            f"--face-index={face}",
            f"--text-file={wanted.name}",
            "--layout-features=",
        )


def main():
    TARGET.mkdir(exist_ok=True)
    for name in ("Dosis-ExtraBold", "Dosis-Bold"):
        shutil.copyfile(SYSTEM / f"opentype/dosis/{name}.otf", TARGET / f"{name}.ttf")
    for name in ("NotoSansDisplay-CondensedBlack", "NotoSansDisplay-CondensedBold", "NotoSans-Bold"):
        cut(NOTO / f"{name}.ttf", name, f"--unicodes={EUROPEAN}")
    for name in ("NotoSansArabic-Bold", "NotoSansHebrew-Bold", "NotoSansThai-Bold", "NotoColorEmoji"):
        shutil.copyfile(NOTO / f"{name}.ttf", TARGET / f"{name}.ttf")

    hangul = "".join(map(chr, range(0xAC00, 0xD7A4)))
    without_hanja = "".join(c for c in characters_of("euc_kr") if ord(c) < 0x3400 or ord(c) >= 0xFF00)
    # Windows added more to the old set, as in the names 髙橋 and 山﨑.
    cut_asian(0, "Japanese", characters_of("shift_jis") + characters_of("cp932"))
    cut_asian(1, "Korean", without_hanja + hangul)
    cut_asian(2, "ChineseSimplified", characters_of("gb2312") + "—·")
    cut_asian(3, "ChineseTraditional", characters_of("big5"))

    (TARGET / "licences").mkdir(exist_ok=True)
    for package in ("dosis", "noto-core", "noto-cjk", "noto-color-emoji"):
        shutil.copyfile(f"/usr/share/doc/fonts-{package}/copyright", TARGET / f"licences/{package}.txt")


if __name__ == "__main__":
    main()
