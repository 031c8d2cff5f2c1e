namespace Dravon.Game.Tests;

public sealed class WorthTests
{
    [Fact]
    public void All_that_can_be_paid_for_does_what_it_says()
    {
        using var worth = new Worth();
        var rows = worth.Rows().ToList();

        Assert.True(rows.Count > 500);
        Assert.DoesNotContain(rows, row => !row.Holds);
    }
}
