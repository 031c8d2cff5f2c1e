/*
 * Turns a pattern's text into PatternList, which ProcessBullets fires from. DecodePatternString
 * puts in the texts of presets, splits the result at '|' into waves, and each wave at ',' into
 * items like "C:5". DecodeAim, DecodeRhythm and DecodeSetting are tried in turn until one knows
 * the key; the first two write to the wave, the last to the whole pattern. "W" is looked up while
 * decoding, so Weapon has to be set before. A bad value throws FormatException, which Decode turns
 * into a log entry and an empty list.
 */
namespace Dravon;

public sealed partial class BulletPattern
{
    /// <summary>
    /// One for each of the keys AP, AP2, AP3 and AP4, which DecodeSetting maps to 0 to 3.
    /// </summary>
    const int ShapeCount = 4;

    /// <summary>In place of a number: what the weapon's definition says.</summary>
    const string FromWeapon = "W";

    WeaponDatabase.WeaponInstance? Definition => Weapon.Alive?.WeaponDBInstance;

    /// <exception cref="FormatException">It is no whole number.</exception>
    public static int GetKeyVal(string text) =>
        int.TryParse(text, out var value) ? value : throw new FormatException($"\"{text}\" is no whole number");

    /// <summary>For the content check: a wave passes over what it does not know.</summary>
    public static bool IsItem(string text)
    {
        // The pattern made here has no weapon, so "C:W" reads as 0 and still counts as known,
        // while "C:x" throws and gives false.
        try
        {
            return new BulletPattern().DecodeItem(new(), text);
        }
        catch (FormatException)
        {
            return false;
        }
    }

    public void SetAttackPattern(string pattern)
    {
        PatternString = pattern;
        DecodePatternString();
    }

    /// <summary>Adds one wave to those that are there.</summary>
    public void SetAttackPatternWave(string wave)
    {
        // Kept for the error message. Presets are not expanded here, and an unreadable wave also
        // clears those added before it.
        PatternString = wave;
        Decode(() => DecodePatternString_Wave(wave));
    }

    /// <summary>A text that cannot be read is reported, and leaves no waves.</summary>
    public void DecodePatternString()
    {
        PatternList.Clear();
        Decode(() =>
        {
            // Expanded presets can end with '|'. An empty part would become a wave that is not Ok,
            // and firing would end there.
            foreach (var wave in WithPresets(PatternString).Split('|', StringSplitOptions.RemoveEmptyEntries))
                DecodePatternString_Wave(wave);
        });
    }

    /// <exception cref="FormatException">A known key has a value that does not fit it.</exception>
    public void DecodePatternString_Wave(string text)
    {
        // One known item is enough to make it Ok; |= still decodes the items after that one.
        var wave = new BulletPatternElement { Ok = false };

        // A sweep alone has nothing to sweep.
        foreach (var item in text.Split(','))
            wave.Ok |= DecodeItem(wave, item) && !item.HasPrefix("AS+:") && !item.HasPrefix("PAS+:");

        // It stays in the list, and ProcessBullets ends on reaching it. "AS+:10" alone gives such
        // a wave, "A:40,AS+:10" does not.
        if (!wave.Ok)
            wave.Iterations = 0;
        PatternList.Add(wave);
    }

    /// <summary>Reads points like "(1 2)(3 4)"; half a point leaves the shape empty.</summary>
    /// <exception cref="FormatException">A coordinate is no number.</exception>
    public void DecodeAttackPattern(string text, int shapeNumber)
    {
        InitialiseAttackTargetShape();
        var shape = AttackTargetShape[shapeNumber];
        shape.Clear();
        // The example gives 1, 2, 3, 4, and so the points (1, 0, 2) and (3, 0, 4).
        var numbers = text.Split(['(', ' ', ')'], StringSplitOptions.RemoveEmptyEntries);
        if (numbers.Length % 2 == 0)
            shape.AddRange(numbers.Chunk(2).Select(xz => new Vector3(float.Parse(xz[0]), 0, float.Parse(xz[1]))));
    }

    public void InitialiseAttackTargetShape()
    {
        while (AttackTargetShape.Count < ShapeCount)
            AttackTargetShape.Add([]);
    }

    /// <returns>The first shape in place of an empty one; null if that is empty too.</returns>
    public List<Vector3>? GetAttackPatternShape(int shapeNumber)
    {
        // An index out of range gives null here and so falls back to the first shape.
        if (AttackTargetShape.ElementAtOrDefault(shapeNumber) is { Count: > 0 } shape)
            return shape;

        return AttackTargetShape is [{ Count: > 0 } first, ..] ? first : null;
    }

    public int WeaponDB_GetCount() => Definition?.ClipCapacity ?? 0;

    public int WeaponDB_GetAngleStart() => (int)(Definition?.Spread * -0.5f ?? 0);

    /// <summary>
    /// Divides whole numbers: a spread of 60 over a clip of 5 gives 12, so from -30 the bullets
    /// leave at -30, -18, -6, 6 and 18. The pattern also avoids a division by zero.
    /// </summary>
    public int WeaponDB_GetAngleIncrement() =>
        Definition is { ClipCapacity: > 0 } weapon ? (int)weapon.Spread / weapon.ClipCapacity : 0;

    public int WeaponDB_GetReload() => (int)(Definition?.ReloadTimeMin * 1000 ?? 0);

    public int WeaponDB_GetROFDelay() =>
        Definition is { BulletsPerSecond: > 0 } weapon ? (int)(1000 / weapon.BulletsPerSecond) : 0;

    /// <summary>A pattern that fires as the weapon would without one.</summary>
    public string DecodeWeaponDatabaseEntry() => Weapon == null
        ? ""
        : $"C:{WeaponDB_GetCount()},A:{WeaponDB_GetAngleStart()},AR:0,A+:{WeaponDB_GetAngleIncrement()},"
            + $"P:{WeaponDB_GetReload()},RD:{WeaponDB_GetROFDelay()}";

    static string Preset(string name) => AIBrainManager.Instance.GetProjectilePatternPreset(name, -1);

    /// <summary>A text is either presets or waves: as soon as one name is a preset, all else is dropped.</summary>
    static string WithPresets(string text)
    {
        var expansion = string.Concat(text.Split(',').Select(name => WithNestedPresets(Preset(name))));
        if (expansion.Length == 0)
            return text;

        // Presets are followed two levels down. A name left after that would pass as an unknown
        // item, so it is reported; this also catches a preset that names itself.
        return expansion.Split(',', '|').FirstOrDefault(item => Preset(item).Length > 0) is { } deeper
            ? throw new FormatException($"the preset {deeper} is nested too deep")
            : expansion;
    }

    /// <summary>A preset may be a row of other presets, with '|' between them.</summary>
    static string WithNestedPresets(string preset)
    {
        var nested = preset.Split('|').Select(Preset).Where(text => text.Length > 0).ToList();
        // The '|' after each text makes the next one start a new wave. Once one part is a preset,
        // parts that are none are dropped.
        return nested.Count == 0 ? preset : string.Concat(nested.Select(text => $"{text}|"));
    }

    /// <summary>
    /// Takes a method, so that the weapon is asked only for "W".
    /// </summary>
    static int Number(string value, Func<int> ofWeapon) => value == FromWeapon ? ofWeapon() : GetKeyVal(value);

    /// <summary>
    /// In whole milliseconds: 8 per second gives 125. Above 500 the result is below 2, which
    /// ProcessBullets treats as no delay.
    /// </summary>
    static int DelayAtRate(int perSecond) =>
        perSecond != 0 ? 1000 / perSecond : throw new FormatException("no bullet would ever leave at a rate of 0");

    /// <summary>
    /// Asked while "PIZ" is decoded, so a buff that changes later has no effect until the text is
    /// decoded again.
    /// </summary>
    static bool IsFireDelayed() => BuffManager.Instance.ModifyStat(
        0,
        BuffManager.EnemyFireDelayHash,
        building: DravonGameController.Instance.GetActiveBuilding(false)) > 50;

    /// <summary>
    /// Waves read before the error go too, so that half a pattern does not fire. Other exceptions
    /// pass through.
    /// </summary>
    void Decode(Action decode)
    {
        try
        {
            decode();
        }
        catch (FormatException e)
        {
            Log.Error($"Bullet pattern \"{PatternString}\": {e.Message}");
            PatternList.Clear();
        }
    }

    /// <returns>False if it is not written like "C:5", or nobody knows its key.</returns>
    bool DecodeItem(BulletPatternElement wave, string item) =>
        item.Split(':') is [var key, var value]
        && (DecodeAim(wave, key, value) || DecodeRhythm(wave, key, value) || DecodeSetting(key, value));

    bool DecodeAim(BulletPatternElement wave, string key, string value)
    {
        // A known key assigns its field and yields the value; null means unknown, and DecodeItem
        // tries the next method. "AR" and "PAR" add up: "AR:5,AR:10" gives 15.
        int? read = key switch
        {
            "A" => wave.Angle = Number(value, WeaponDB_GetAngleStart),
            "AB+" => wave.AngleStartInc = GetKeyVal(value),
            "AR" => wave.AngleIncRand += GetKeyVal(value),
            "A+" => wave.AngleInc = Number(value, WeaponDB_GetAngleIncrement),
            "AS+" => wave.AngleIncSin = GetKeyVal(value),
            "PA" => wave.Pangle = Number(value, WeaponDB_GetAngleStart),
            "PAB+" => wave.PangleStartInc = GetKeyVal(value),
            "PAR" => wave.PangleIncRand += GetKeyVal(value),
            "PA+" => wave.PangleInc = Number(value, WeaponDB_GetAngleIncrement),
            "PAS+" => wave.PangleIncSin = GetKeyVal(value),
            "RAD1" => wave.Radius1 = GetKeyVal(value),
            "RAD2" => wave.Radius2 = GetKeyVal(value),
            "O" => wave.Offset = GetKeyVal(value),
            "O+" => wave.OffsetInc = GetKeyVal(value),
            "OS+" => wave.OffsetIncSin = GetKeyVal(value),
            "OR+" => wave.OffsetAngleInc = GetKeyVal(value),
            _ => null,
        };
        return read != null;
    }

    bool DecodeRhythm(BulletPatternElement wave, string key, string value)
    {
        // Order matters: "P:1000,PR:500" pauses 1000 plus a random part, but in "PR:500,P:1000"
        // the P overwrites that part. It is drawn once, here, and then stays the same for each
        // volley. A count of 0 or less leaves Count as it was.
        int? read = key switch
        {
            "ID" => wave.Id = GetKeyVal(value),
            "C" => wave.Count = Number(value, WeaponDB_GetCount) is > 0 and var count ? count : wave.Count,
            "X" => wave.Iterations = GetKeyVal(value),
            "P" => wave.Pause = Number(value, WeaponDB_GetReload),
            "PR" => wave.Pause += Rng.Range(0, GetKeyVal(value)),
            "PI" => wave.PauseInitial = GetKeyVal(value),
            "PIR" => wave.PauseInitial += GetKeyVal(value),
            "PIZ" => wave.PauseInitial = IsFireDelayed() ? GetKeyVal(value) : wave.PauseInitial,
            "R" => wave.RofDelay = value == FromWeapon ? WeaponDB_GetROFDelay() : DelayAtRate(GetKeyVal(value)),
            "RD" => wave.RofDelay = GetKeyVal(value),
            "S" => wave.StopAudio = GetKeyVal(value),
            "K" => wave.KillWeapon = GetKeyVal(value),
            "SYNCH" => wave.Synch = GetKeyVal(value),
            "B" => wave.BehaviourState = GetKeyVal(value),
            _ => null,
        };
        // ProcessBullets waits between bullets only while PlayAudio is above 0, so "S:-1" also
        // lets a volley leave all at once.
        if (key == "S" && read == -1)
            wave.PlayAudio = 0;
        return read != null;
    }

    /// <summary>These hold for the whole pattern, whichever wave names them.</summary>
    bool DecodeSetting(string key, string value)
    {
        switch (key)
        {
            case "FLOW":
                Flow = value switch
                {
                    "FLR" => PatternFlow.LinearRandomStart,
                    "FR" => PatternFlow.Random,
                    "FRC" => PatternFlow.RandomChange,
                    _ => PatternFlow.Linear,
                };
                return true;
            case "AP" or "AP2" or "AP3" or "AP4":
                // The last character gives the index: for "AP3", '3' - '1' is 2. "AP" has no
                // digit.
                DecodeAttackPattern(value, key == "AP" ? 0 : key[^1] - '1');
                return true;
            case "VWA":
                VwAimType = (VehicleWeaponAimType)GetKeyVal(value);
                return true;
            // The value is not looked at, but DecodeItem demands one: "MZT:0" switches it on too.
            case "MZT":
                AngleMuzzleFlashController = true;
                return true;
        }

        // Written in thousandths, as GetKeyVal reads whole numbers: "RSY:1500" gives 1.5.
        float? speed = key switch
        {
            "RSY" => VwRotSpeedYaw = GetKeyVal(value) / 1000f,
            "RSP" => VwRotSpeedPitch = GetKeyVal(value) / 1000f,
            "RSY2" => VwRotSpeedYaw2 = GetKeyVal(value) / 1000f,
            "RSP2" => VwRotSpeedPitch2 = GetKeyVal(value) / 1000f,
            _ => null,
        };
        return speed != null;
    }
}
