/*
 * Starts a game loop with the real content and offers helpers that put figures on the field. Node
 * builds a switched-off spawn node with its own deck, Guard switches one on and waits for its
 * figure, and Skin loads a factory. Shot makes a hit that carries only its attacker. Loading is
 * spread over steps, so the helpers step the loop up to a limit and fail with a reason when it is
 * reached.
 */
namespace Dravon.Game.Tests;

/// <summary>The real skins and decks on an empty field, with no mission around them.</summary>
public abstract class FigureFixture : IDisposable
{
    protected const string Clerk = "enemy:tollclerk|H:100|AGG:60|DPS:8|WEP:foe_carbine_BLU";

    /// <summary>
    /// As a field initialiser this runs before the constructor's body, so problems logged while the
    /// game starts are caught too.
    /// </summary>
    readonly LogWatch logged = new();

    protected FigureFixture(bool pictures = false)
    {
        GameTypes.Register();
        Loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples],
            Display = pictures ? Display.Offscreen : Display.None,
        });
        SceneManager.Create();
        LocalData.Load();
        GameAssetManager.Instance.LoadGameResources();
        new SceneObject("CommonEnemyComponents") { Active = false }.Add<Health>();
    }

    protected LoopSession Loop { get; }

    protected IReadOnlyList<string> Problems => logged.Problems;

    public void Dispose()
    {
        // The loop goes first, while the log is still being watched.
        Loop.Dispose();
        logged.Dispose();
        GC.SuppressFinalize(this);
    }

    public static HitInfo Shot(DamageElement element, float damage, string modifiers = "")
    {
        var attacker = new DamageAttacker();
        attacker.ParseAttacker(element, damage, modifiers);
        return new HitInfo { AttackDamageHandler = attacker };
    }

    protected CharacterSkinFactory Skin(string id)
    {
        var factory = (CharacterSkinFactory)GameAssetManager.Instance.GetAssetFactory($"SK:{id}")!;
        factory.Load(null);
        Assert.True(Loop.StepUntil(() => factory.Prefab != null, 60), id);
        return factory;
    }

    /// <summary>A node that is switched off, with a deck of these cards.</summary>
    protected EnemyBaseSpawn Node(params string[] cards)
    {
        // The skin is loaded up front, so that a node needn't wait for it once it is switched on.
        Skin("skinTollclerk");
        // The id in the deck's name keeps the decks of several nodes apart. The node stays off
        // until the deck is registered, because it would otherwise look for cards that aren't
        // there yet.
        var node = new SceneObject("Node") { Active = false }.Add<EnemyBaseSpawn>();
        (node.EnemyDeck, node.IsArmed) = ($"deck{node.Id}", false);
        MapEditorManager.Instance.SetEditorCardsEnabled(true);
        MapEditorManager.Instance.AddEnemyDeck(node.EnemyDeck, new EnemyDeck(node.EnemyDeck, cards, false, false));
        return node;
    }

    protected EnemyBaseController Guard()
    {
        var node = Node(Clerk);
        node.Host.Active = true;
        Assert.True(Loop.StepUntil(() => node.EnemyController != null, 60), string.Join('\n', Problems));
        return node.EnemyController!;
    }
}
