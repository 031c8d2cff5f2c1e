/*
 * Checks the name and value look-ups of EnumHelper, which work on enums based on int and order
 * members as if unsigned, so that -1 sorts after 1.
 */
namespace Dravon.Util.Tests;

public class EnumHelperTests
{
    enum Element
    {
        Undefined = -1,
        RED,
        GREEN,
    }

    enum Narrow : byte
    {
        One,
    }

    [Fact]
    public void Negative_members_come_last_and_names_compare_exactly()
    {
        Assert.Equal(["RED", "GREEN", "Undefined"], EnumHelper.EnumNames(typeof(Element)));
        Assert.Equal([0, 1, -1], EnumHelper.EnumIntValues(typeof(Element)));
        // Unlike Enum.TryParse, Contains does not accept a number in place of a name.
        Assert.False(EnumHelper.Contains<Element>("Red") || EnumHelper.Contains<Element>("1"));
        Assert.Equal(7, EnumHelper.EnumIntValue(typeof(Element), "Red", 7));
        Assert.Throws<KeyNotFoundException>(() => EnumHelper.EnumName(typeof(Element), 9));
        Assert.Throws<ArgumentException>(() => EnumHelper.EnumNames(typeof(string)));
        Assert.Throws<InvalidCastException>(() => EnumHelper.EnumNames(typeof(Narrow)));
    }

    [Fact]
    public void Look_ups_allocate_nothing_once_the_type_is_known()
    {
        static int RoundTrip() => EnumHelper.EnumIntValue(typeof(Element), EnumHelper.EnumName(typeof(Element), -1));
        // Runs once beforehand, since the first use may allocate. The counter covers this thread
        // alone, and its second reading is taken before Assert.Equal starts.
        RoundTrip();

        var before = GC.GetAllocatedBytesForCurrentThread();
        var value = RoundTrip();
        Assert.Equal((before, -1), (GC.GetAllocatedBytesForCurrentThread(), value));
    }
}
