using System.Net;
using System.Net.Sockets;

namespace Dravon.Server.Tests;

public sealed class HostingTests : IDisposable
{
    readonly TempFolder folder = new();

    ServerSettings Settings => new(folder.Path, Repository.Content);

    public void Dispose() => folder.Dispose();

    [Fact]
    public void Port_and_keys_are_kept_and_only_a_taken_port_is_changed()
    {
        var first = StartAndStop();
        var second = StartAndStop();
        using var squatter = new TcpListener(IPAddress.Loopback, new Uri(first.Url).Port);
        squatter.Start();
        var third = StartAndStop();

        Assert.Equal(first.Url, second.Url);
        Assert.NotEqual(first.Url, third.Url);
        Assert.Equal(first.D3, third.D3);
        Assert.Equal(third.Url, Installation.Read(folder.Path)!.Url);
    }

    [Fact]
    public void A_second_server_cannot_open_the_same_profiles()
    {
        using var first = new LocalServer(Settings, TestServer.Data);

        Assert.Throws<ProfilesInUseException>(() => new LocalServer(Settings, TestServer.Data));
    }

    [Theory]
    [InlineData("2020-1-11", "2020-1-6", "2020-1-13")] // its last day
    [InlineData("2020-1-12", "2020-1-20", "2020-1-13")]
    [InlineData("2026-1-5", "2026-1-12", "2026-1-5")]
    public void Events_come_round_for_ever(string today, string first, string second)
    {
        const string Rest = """
            "previewDuration":1,"duration":4,"endedDuration":2,"eventType":"Solo",
            "rewards":["packRare"],"trackCommodity":"commodityGold","trackSource":"PvE"
            """;
        const string Events = $$"""
            [{"friendlyID":"a","startDate":"2020-1-6",{{Rest}}},{"rewards":[]},
            {"friendlyID":"b","startDate":"2020-1-13",{{Rest}}}]
            """;

        var moved = Json.Read<Dictionary<string, object>[]>(new EventCalendar(Events).TextAt(DateTime.Parse(today)));

        Assert.Equal([first, null, second], moved.Select(row => row.GetValueOrDefault("startDate")));
    }

    ServerAccess StartAndStop()
    {
        using var server = new LocalServer(Settings, TestServer.Data);
        return server.Access;
    }
}
