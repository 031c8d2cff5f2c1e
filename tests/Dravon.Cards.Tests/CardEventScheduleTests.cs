namespace Dravon.Cards.Tests;

public sealed class CardEventScheduleTests
{
    const string Rows = """
        [{"friendlyID":"A","groupName":"g","startDate":"2024-3-1","startTime":12,"durationHours":1},
         {"friendlyID":"B","groupName":"g","startDate":"2024-3-1","startTime":12,"durationMinutes":30},
         {"friendlyID":"C","groupName":"g","startDate":"2024-3-10","durationHours":2},
         {"friendlyID":"D","groupName":"g","startDate":"2024-4-1"}]
        """;

    [Theory]
    [InlineData("2024-03-01 11:59:59", null, 0)]
    [InlineData("2024-03-01 12:00:00", "A", 3600)]
    [InlineData("2024-03-01 13:00:00", "A", 0)]
    [InlineData("2024-03-01 13:29:59", "B", 1)]
    [InlineData("2024-03-01 13:30:00", "A", 3600)]
    [InlineData("2024-03-10 03:00:00", "C", 3600)]
    [InlineData("2024-04-02 00:00:00", null, 0)] // rows that last no time
    public void Rows_take_turns_until_a_later_start_takes_over(string time, string? sale, int secondsLeft)
    {
        var now = DateTime.Parse(time);

        var current = new CardEventSchedule(FieldReader.Read<CardEventScheduleItem[]>(Rows, null)).Current("g", now);

        Assert.Equal((sale, secondsLeft), (current?.Row.FriendlyID, (current?.End - now)?.TotalSeconds ?? 0));
    }
}
