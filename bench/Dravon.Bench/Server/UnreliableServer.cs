using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>
/// Ends a played game's server while a command is on its way, has it back a little later, and presses "Try again".
/// </summary>
sealed class UnreliableServer : Script
{
    const int CommandStepsPerKill = 12, MostStepsGone = 120;

    /// <summary>A lost command costs the player half a minute. Without a peace after it nobody would get anywhere.</summary>
    const int StepsOfPeace = 60 * Clock.Rate;

    int returnsAt, peaceUntil;

    public PlayedGame Game { get; set; } = null!;

    public Random Chance { get; set; } = null!;

    /// <summary>From now on it stays.</summary>
    public bool Calm { get; set; }

    public int Kills { get; private set; }

    protected override void OnStep()
    {
        if (returnsAt > 0)
        {
            if (Clock.Frame < returnsAt)
                return;

            Game.StartServer();
            returnsAt = 0;
        }

        if (Window.LocateAnswer("Try again") is { Center: var button })
        {
            Window.TouchOverlay(button, TouchPhase.Began);
            Window.TouchOverlay(button, TouchPhase.Ended);
            peaceUntil = Clock.Frame + StepsOfPeace;
        }
        else if (!Calm && Clock.Frame >= peaceUntil && !Game.Transport.LastRequestCleared
            && Chance.Next(CommandStepsPerKill) == 0)
        {
            Game.StopServer();
            Kills++;
            returnsAt = Clock.Frame + Chance.Next(1, MostStepsGone);
        }
    }
}
