namespace Dravon.Server.Tests;

public class LoginGiftTests
{
    [Fact]
    public void One_gift_comes_each_day_and_waits_for_two_weeks()
    {
        using var player = new TestPlayer();
        int WaitingAfter(int days)
        {
            player.Waits(days * TimeSpan.SecondsPerDay);
            player.Server.Restart();
            var reply = player.Send("GlobalPostBoxQ");
            return reply.Records<MetaMessage[]>(MetaMessageResponseID.ResponseMessages).Single().Length;
        }

        Assert.Equal([1, 1, 2, 2], [WaitingAfter(0), WaitingAfter(0), WaitingAfter(3), WaitingAfter(12)]);
    }
}
