/*
 * Holds the random generators to exact numbers, so that a seed keeps its sequence: the static Rand
 * after Reset, RandClass from its seed, and Rng through its State. Expected values depend on the
 * draws before them, so the order of calls matters.
 */
namespace Dravon.Util.Tests;

public class RandTests
{
    [Fact]
    public void The_generators_give_their_known_sequences()
    {
        Rand.Reset();
        Assert.Equal([0xEAD67457F6201696, 0xBEB079CA19921FAA], new[] { Rand.Random64(), Rand.Random64() });
        Assert.Equal(614_385_875u, Rand.Random32());
        Assert.Equal(0x3C88596C5E8885DBul, Rand.RandomFast64());
        Assert.Equal(2_165_703_038u, Rand.RandomFast32());

        var seeded = new Rand.RandClass(0);
        Assert.Equal(0xA2DEE0633C9C1D71, seeded.CurState);
        Assert.Equal(1_906_026_732u, seeded.Random32());
    }

    [Fact]
    public void Empty_ranges_and_the_second_normal_value_draw_nothing()
    {
        var (one, other) = (new Rand.RandClass(7), new Rand.RandClass(8));
        // Normal values come in pairs, and the second is kept for the next call. SetState has to
        // carry it over, or other would draw afresh and differ from one.
        one.RandomFloatNormal(0, 1);
        other.SetState(one);
        var before = one.CurState;

        Assert.Equal((0, 5), (one.RandomInt(0), one.RandomInt(5, 5)));
        Assert.Equal(other.RandomFloatNormal(3, 2), one.RandomFloatNormal(3, 2));
        Assert.Equal(before, one.CurState);
    }

    [Fact]
    public void The_shared_source_repeats_from_its_state_and_keeps_to_its_ranges()
    {
        Rng.Seed(-5);
        var state = Rng.State;
        var first = Rng.Value;
        Rng.State = state;

        Assert.Equal(first, Rng.Value);
        Assert.Equal([-1, 0, 1], Enumerable.Range(0, 200).Select(_ => Rng.Range(-1, 2)).Distinct().Order());
        // The first bound is included and the second is not, even when the first is larger.
        Assert.Equal([0, 1, 2], Enumerable.Range(0, 200).Select(_ => Rng.Range(2, -1)).Distinct().Order());
        Assert.Equal(1, Rng.OnSphere.Length(), 4);

        // An eighth of a ball lies within half its radius.
        Assert.InRange(Enumerable.Range(0, 8000).Count(_ => Rng.InSphere.Length() < 0.5f), 900, 1100);
    }
}
