using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Players for whom a later lesson is due.</summary>
static class LessonSteps
{
    /// <summary>The first members are all still of the first rank, and nothing is left to teach.</summary>
    public static void Junior(PlayerProfile player)
    {
        PreparedPlayers.LessonsDone(player);
        PreparedPlayers.FinishTutorial(player);
    }

    /// <summary>A player for whom only that step is still open.</summary>
    public static Action<PlayerProfile> WithOpen(string step, Action<PlayerProfile> prepare) => player =>
    {
        prepare(player);
        PreparedPlayers.Reopen(player, step);
    };

    public static void Prepare(PlayerProfile player, string step)
    {
        switch (step)
        {
            case "promoteSquad_1":
                Junior(player);
                player.FindByFID("squad0001_1_1")!.FID = "squad0001_1_5";
                player.FindByFID("barrackSquadGull")!.FID = "barrackSquadGull_1";
                player.Give("commodityMedalBlue", 200);
                break;
            case "equipSquad":
                Junior(player);
                player.FindByFID("barrackSquadGull")!.FID = "barrackSquadGull_1";
                player.Grant(["squad0011_2_6"]);
                break;
            case "playAdvBootCamp_1":
                PreparedPlayers.Veteran(player);
                break;
            case "pvpShip":
                RivalSteps.Stranded(player);
                break;
            default:
                PreparedPlayers.Captain(player);
                break;
        }

        for (var dock = 0; dock < step switch { "bargesFull" => 4, "collectLoot" or "collectBarge" => 1, _ => 0 }; dock++)
            RivalSteps.AddBarge(player, step == "collectBarge" ? "1_1" : "1_0", dock, "commodityGold:100");
    }
}
