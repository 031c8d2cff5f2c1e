namespace Dravon;

/// <summary>The resource bases that the player holds.</summary>
public sealed class RBaseManager : ResourceControllerAuto<RBaseManager>
{
    public bool EnteredRBase => false;

    public static IslandCards? RBaseIslandCards => null;

    public static EnemyCard? PullEnemyCard(string deckName) => null;

    public void OnAppBoot()
    {
    }

    public delegate void RBaseResponseDel(bool error, bool fail);

    public static bool CapturedRBase(MetaCard? previousCard) => false;

    public void EnterRBase(string fid, string theme, RBaseResponseDel del) => del(error: false, fail: true);

    public void ReEnterRBase()
    {
    }
}
