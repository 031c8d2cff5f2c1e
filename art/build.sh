#!/bin/bash
# Makes the models, sprites, pictures and sounds under content/ again.
#
#   art/build.sh                    everything
#   art/build.sh STEP [PATTERN]     one of models, sprites, templates, pictures, atlases, sounds, sheets;
#                                   only names that match PATTERN
#
# Contact sheets go to artifacts/art. Needs dotnet and the Debian packages blender, chromium, imagemagick,
# python3-numpy, python3-pil, sox and vorbis-tools.
set -euo pipefail
cd "$(dirname "$0")"
export PYTHONDONTWRITEBYTECODE=1
python=${PYTHON:-/usr/bin/python3}
jobs=${JOBS:-3}
pattern=${2:-.}

models() {
    seq 0 $((jobs - 1)) | xargs -P "$jobs" -I SHARE \
        nice blender -b -t 1 --factory-startup --python-exit-code 1 --python kit/run.py -- \
        ../content/Assets/Models "$pattern" SHARE "$jobs" 2>&1 | grep -E '^MODEL|Error|^  File'
}
sprites() {
    mkdir -p ../content/app/pictures
    dotnet run ui/sprites.cs -- sprites ../content/fonts/Dosis-ExtraBold.ttf ../content/app/pictures/logo.png
}
pictures() { nice "$python" pictures/pictures.py ../content "$pattern"; }
atlases() { (cd .. && dotnet run --project src/Dravon.ContentTool -- atlases art/sprites); }
templates() { for script in templates/{controllers,characters,effects,weapons,shots,machines,skills,buildings,islands}.py; do "$python" "$script" ../content; done; }
sounds() { nice "$python" sound/sounds.py ../content "$pattern"; }
sheets() { nice "$python" pictures/sheets.py ../content ../artifacts/art "$pattern"; }

for step in ${1:-models sprites templates pictures atlases sounds sheets}; do
    "$step"
done
