using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>A raid by chosen members, stopped at its first building and played by the mouse.</summary>
sealed class SkillRaid : IDisposable
{
    /// <param name="members">Their numbers, like 11 for Marlin.</param>
    /// <param name="prepare">Changes the player after that.</param>
    public SkillRaid(
        int[] members, bool pictures = false, string isle = "isle01", Action<PlayerProfile>? prepare = null)
    {
        Game = PlayedGame.Start(player =>
        {
            Enlist(player, members);
            prepare?.Invoke(player);
        }, pictures);
        try
        {
            Game.StartMission(isle);
            TakeHold();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public static SquadSkillManager Skills => SquadSkillManager.Instance;

    public static SquadController Squad => SquadController.Instance;

    public static EnemyBaseController Leader => Squad.GetActiveSquadMember()!;

    public PlayedGame Game { get; }

    public BuildingController Building { get; private set; } = null!;

    public EnemyBaseController[] Guards => [.. Building.Host.AllBelow<EnemyBaseController>().Where(guard => !guard.IsDead())];

    public static Health HealthOf(int slot) => Squad.GetSquadController(slot)!.HealthComponent!;

    /// <summary>Takes hold of the leader at the building that stands next.</summary>
    public void JoinFight()
    {
        Game.Run("release");
        TakeHold();
    }

    /// <summary>Beats the buildings before the wanted one.</summary>
    public void SkipTo(Func<BuildingController, bool> wanted)
    {
        Game.Run("release");
        while (!wanted(Game.WaitForFight()))
            Game.WinFight();
        TakeHold();
    }

    /// <summary>Lets go, so that time slows and the cards open.</summary>
    public void OpenCards()
    {
        Game.WaitUntil(() => AIAction_SquadSlowMo.PressedThisCoverPoint, "the end of the forced full speed");
        Game.Run("release");
        Game.WaitUntil(() => Clock.Scale < 0.1f, "slow motion");
    }

    /// <summary>Clicks the button under the member's card, and takes hold of the leader again.</summary>
    public EquippedSkill Fire(int slot)
    {
        OpenCards();
        Game.Run($"tap \"Button:SB{slot + 1}\"\nwait 0.05\npress 0.5 0.2");
        return Skills.GetEquippedSkill(slot)!;
    }

    public void Swap(int slot)
    {
        OpenCards();
        var card = Driver.Locate!($"Grid:Card_{slot + 1}")!.Value.Center / new Vector2(Window.Width, Window.Height);
        Game.Run($"tap {card.X} {card.Y}\nwait 0.05\npress 0.5 0.2\nwait 0.5");
        Assert.Equal(slot, Squad.SquadIndexActive());
    }

    /// <summary>Nothing fells the building or the guards who are there now.</summary>
    public void Fortify()
    {
        Building.SetHealth(1e7f, 1e7f);
        foreach (var guard in Guards)
            guard.HealthComponent!.SetFullHealth(1e5f, 1e5f);
    }

    /// <summary>Only skills do damage from now on, and the guards outlast them.</summary>
    public void HoldFire()
    {
        Fortify();
        foreach (var fighter in SceneObject.All<CharController>(inactive: true))
            fighter.WeaponProjectileList.ForEach(weapon =>
            {
                weapon.Alive?.ForceDisabled = true;
                weapon.Alive?.StopFire(forceHideMuzzleFlash: true); // a pattern runs by itself
            });
    }

    public void Dispose() => Game.Dispose();

    void TakeHold()
    {
        Building = Game.WaitForFight();
        Game.Run("press 0.5 0.2\nwait 1");
    }

    static void Enlist(PlayerProfile player, int[] members)
    {
        PreparedPlayers.Explorer(player);
        player.Grant([.. members.Where(number => CardOf(number) == null).Select(number => $"squad{number:D4}_1_1")]);
        foreach (var boat in player.Cards.Where(card => card.FID.HasPrefix("barrack")))
            boat.AssignedIIDs = [.. members.Select(number => CardOf(number)!.IID)];

        MetaCard? CardOf(int number) => player.Cards.FirstOrDefault(card => card.FID.HasPrefix($"squad{number:D4}"));
    }
}
