/*
 * Runs real figures through hits, spawning, pooling and skin loading, on the field that
 * FigureFixture sets up. Most tests take a guard from a spawn node, act on it and step the loop
 * until the effect can be seen, since loading, spawning and removal take steps. Several follow the
 * same body into its next life, because a removed figure goes back to a pool and its node may get
 * it again. The cache and viewer tests need no node and look at who still holds a skin.
 */
namespace Dravon.Game.Tests;

public sealed class CharacterTests : FigureFixture
{
    [Fact]
    public void A_hit_on_any_bone_is_resolved_by_colour_and_a_character_dies_once()
    {
        var guard = Guard();
        var bones = guard.Host.AllBelow<CharacterBoneCollider>();
        Assert.Equal(11, bones.Length);

        // Each hit of 0.4 costs a whole point, so eleven bones take 100 down to 89. The message
        // goes to the bone's own object and must find its way to the guard.
        foreach (var bone in bones)
            bone.Host.Send("Hit", Shot(DamageElement.BLUE, 0.4f)); // each is rounded up
        Assert.Equal(89, guard.GetHealth());

        // Only the first deadly shot is marked as the kill. The later one is flagged as ignored,
        // so a death can't be credited twice.
        var (killing, late) = (Shot(DamageElement.BLUE, 500), Shot(DamageElement.BLUE, 500));
        guard.Host.Send("Hit", killing);
        bones[0].Hit(late);
        Assert.Equal((true, false, true), (killing.HitKill, late.HitKill, late.IgnoreHit));
        Assert.Empty(Problems);
    }

    [Fact]
    public void A_brain_that_forbids_damage_is_still_removed()
    {
        var guard = Guard();
        guard.Host.Add<AIBrain>().OkToDamage = false;

        guard.Hit(Shot(DamageElement.BLUE, 50));
        Assert.Equal(100, guard.GetHealth());

        // Switching the node off removes its figure by a way that doesn't pass through damage, so
        // OkToDamage can't keep it alive.
        guard.SpawnNode!.Host.Active = false;
        Loop.Step();
        Assert.True(guard.IsDead());
    }

    [Fact]
    public void The_number_grows_with_the_advantage_of_the_colour()
    {
        // The position in the factor list is the attacking element, and 100 is the neutral factor.
        // Below, at and above it the number starts at size 0.15, 0.2 and 0.25. The amount is cut
        // and not rounded: 12.7 shows as 12.
        var sizes = EnemyManager.DamageFactors(DamageElement.BLUE).Select((factor, element) =>
        {
            var hit = Shot((DamageElement)element, 10);
            (hit.Damage, hit.ReceiverDamageHandler) = (12.7f, DefenceFigures.Receiver(DamageElement.BLUE));
            var number = DamageNumber.Of(hit)!.Value;
            Assert.Equal(12, number.Amount);
            return (Math.Sign(factor - 100), number.Size.At(0));
        });

        Assert.Equal([(-1, 0.15f), (0, 0.2f), (1, 0.25f)], sizes.Distinct().Order());
        Assert.Null(DamageNumber.Of(new HitInfo { Damage = 30 }));
    }

    /// <summary>
    /// The accuracy adds up shot by shot, and a total above 100 is a hit that takes 100 away. With
    /// 40 the totals are 40, 80, 120 (hit, 20 left), 60, 100, 140 (hit).
    /// </summary>
    [Theory]
    [InlineData(50, "--x-x-")] // exactly a hundred is not yet a hit
    [InlineData(40, "--x--x")]
    [InlineData(100, "-xxxxx")]
    public void Hits_are_counted_out_and_not_drawn(float accuracy, string shots) => Assert.Equal(
        shots, string.Concat(shots.Select(_ => EnemyManager.Instance.TimeToHitPlayer(accuracy) ? 'x' : '-')));

    [Fact]
    public void Nodes_that_are_ready_together_spawn_one_in_each_step_and_complete_when_their_last_is_gone()
    {
        // The third node has an empty deck. It has nothing to spawn and so completes by itself,
        // which is why only the middle node is unfinished at the end.
        EnemyBaseSpawn[] nodes = [Node(Clerk), Node(Clerk), Node()];
        foreach (var node in nodes)
        {
            node.Host.Add<ActionElement>();
            (node.RespawnCount, node.Host.Active) = (1, true);
        }

        Loop.StepUntil(() => nodes[0].Enemy != null);
        Assert.Equal(1, EnemyManager.GetTotalNumEnemies());
        Loop.Step(3);
        Assert.Equal(2, EnemyManager.GetTotalNumEnemies());

        // With a RespawnCount of 1 nothing follows the removed figure, so its node completes and
        // switches off. The pool count shows that its body was handed back.
        nodes[0].EnemyController!.SetFlaggedForRemoval();
        Loop.Step(3);
        Assert.Equal([true, false, true], nodes.Select(node => node.GetActionElement()!.Complete && !node.Host.Active));
        Assert.Equal(1, Skin("skinTollclerk").PoolBusyCount());
    }

    [Fact]
    public void A_ragdoll_comes_to_rest_and_stands_whole_in_its_next_life()
    {
        // The fixture has no ground of its own; without this box the ragdoll would fall on and not
        // come to rest.
        new SceneObject("Ground").Add<BoxCollider>().Size = new Vector3(200, 0.02f, 200);
        var guard = Guard();
        var head = guard.GetHeadPos();
        var ragdoll = guard.Host.Add<CharacterExplodeRagdoll>();
        ragdoll.CharacterExplodeAnim = guard.Host.Below<Animator>();
        ragdoll.InitRagdoll();

        ragdoll.ApplyWorldExplosion(new Vector3(0, 0, 1), fForce: 800, fUpMod: 0.5f);
        Loop.Step(10);
        Assert.True(Loop.StepUntil(ragdoll.IsAtRest, 1200));
        Assert.InRange(guard.GetHeadPos().Y, 0, 0.7f);

        // The node is kept before the removal, as it is the way to find the figure's next life.
        // AssertSame proves that the very body that was thrown came back, so its pose, health and
        // ragdoll state must have been reset.
        var node = guard.EnemySpawnNode!;
        guard.SetFlaggedForRemoval();
        Loop.Step(30);
        Assert.Same(guard, node.EnemyController);
        Assert.InRange(Vector3.Distance(head, guard.GetHeadPos()), 0, 0.01f);
        Assert.Equal((100, false), (guard.GetHealth(), ragdoll.Ragdolled));
    }

    [Fact]
    public void The_body_of_a_member_is_no_friend_when_a_defender_gets_it()
    {
        var body = Guard();
        body.OnSpawnSquadMember(new Cards.MetaCard());
        body.IsFriendly = true;

        // The same body returns as a defender, and the friendly flag and card of its former life
        // must be gone.
        var node = body.EnemySpawnNode!;
        body.SetFlaggedForRemoval();
        Loop.Step(30);

        Assert.Same(body, node.EnemyController);
        Assert.Equal((false, null), (body.IsFriendly, body.MetaCard));
    }

    [Fact]
    public void The_menus_keep_four_skins_and_make_room_only_from_those_nobody_shows()
    {
        var cache = new CharacterSkinFactoryCache(maxFactories: 4);
        List<CharacterSkinInstance?> shown = [];
        // Six requests for five skins: skin 0 is shared by two figures, and the last request gets
        // null because the four skins held are all being shown. Hence six answers, five figures
        // and four factories.
        foreach (var id in (int[])[0, 0, 1, 2, 3, 4])
            Show(id);
        Loop.Step(30);
        var figures = shown.OfType<CharacterSkinInstance>().ToList();
        Assert.Equal((6, 5), (shown.Count, figures.Count));
        Assert.Equal(4, figures.DistinctBy(figure => figure.OwnerSkinFactory).Count());

        // Once its figure is destroyed nobody shows this skin, so the cache may unload it, and the
        // request that failed before now succeeds.
        var last = figures[^1].OwnerSkinFactory!;
        last.Destroy(figures[^1]);
        Show(4);
        Loop.Step(30);
        Assert.True(shown[^1] != null && last.Prefab == null);

        cache.Release();
        last.Release(); // a second time
        Loop.Step();
        Assert.Empty(SceneObject.All<CharacterAvatarRoot>());
        Assert.Empty(Problems);

        void Show(int id) => cache.GetSkinFactory($"skin000{id}", skin => shown.Add(skin?.Instantiate(Layers.Default, "")));
    }

    [Theory]
    [InlineData("skinJuna", null, "skinColourJuna")]
    [InlineData("skinJuna", "skinColourRED", "skinColourRED")]
    [InlineData("skin0003", null, "skinColourNONE")]
    public void Who_is_given_no_colours_wears_his_own(string skin, string? given, string worn)
    {
        var factory = new CharacterSkinFactory(skin);
        factory.Load(null);
        Loop.Step(30);
        // Only materials that have the tint property are asked, and Single fails if two parts wear
        // different tints.
        var tints = factory.Instantiate(Layers.Default, given)!.Renderers
            .Where(part => part.MaterialAt(0)!.Has("_TintColor1")).Select(part => part.MaterialAt(0)!.GetColour("_TintColor1"));
        Assert.Equal(CharacterManager.Instance.SkinColourDefinition(worn)!.Tint1, tints.Distinct().Single());
        factory.Release();
    }

    [Theory]
    [InlineData("skin0003", "SQUADUI")]
    [InlineData("skinOfNobody", "SQUADUI")] // the stand-in
    public void A_viewer_poses_its_skin_and_leaves_nothing_in_use(string skin, string controller)
    {
        new SceneObject("Menus").Add<UIAssetManager>();
        var viewer = new SceneObject("Viewer").Add<CharacterViewer>();
        var poses = 0;
        // The pose is set from the callback, when the skin is there to take it. The counter proves
        // that the pose reports back exactly once.
        viewer.SetSkin(skin, "skinColourRED", "foe_carbine_BLU", _ => viewer.SetWeaponPose(1, 0.3f, () => poses++));
        Loop.Step(60);
        Assert.Equal((1, controller), (poses, viewer.Animator()!.Controller!.Name));

        viewer.SetLevelUpTrigger();
        Assert.True(Loop.StepUntil(() => viewer.Animator()!.Current().Path == Animator.Hash("FullBody.LevelUpLoop"), 200));

        viewer.Release();
        // An object without a pool passes; one whose pool still counts it as busy means that
        // Release forgot to return something.
        Assert.All(SceneObject.All<PoolObject>(), pooled => Assert.True(pooled.ObjectPool is not { IsBusy: true }));
        Assert.Empty(Problems);
    }
}
