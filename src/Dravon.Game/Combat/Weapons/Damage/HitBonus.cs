/*
 * Each bonus is a bit of its own, so one value holds several: 5 is QuickKill with LongDistance.
 */
namespace Dravon;

/// <summary>What makes a hit worth more score.</summary>
[Flags]
public enum HitBonus
{
    QuickKill = 1,
    MovingTarget = 2,
    LongDistance = 4,
    GrenadeDrop = 8,
    SpecialTarget = 16,
    Civilian = 32,
    DoubleKill = 64,
    TripleKill = 128,
    CriticalHit = 256,
    ShieldSkill = 512,
    Explosive = 1024,
    Boss = 2048,
    HeadShot = 4096,
    PartScore = 8192,
    LastBonus = 16384,
}
