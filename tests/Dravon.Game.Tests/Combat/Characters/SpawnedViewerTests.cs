using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class SpawnedViewerTests
{
    [Fact]
    public void A_viewer_spawns_one_member_after_the_other_armed_and_leaves_nothing_in_use()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        var viewer = Packaged.Load<SceneObject>("Fight/ViewerStage.prefab")!.Copy().Need<CharacterViewer>("Viewer");
        var before = InUse();

        foreach (var (index, card) in ProfileManager.Instance.Cards("squad").Take(2).Index())
        {
            bool? failed = null;
            viewer.SpawnCharacter(card, "viewer", loadProjectiles: true, error => failed = error);
            game.WaitUntil(() => failed != null, "the character");
            Assert.False(failed);
            viewer.SetWeaponPose(0, 0, evo: index == 1);
            if (index == 1)
                viewer.AttachWeight();
            game.Run($"wait 1\nscreenshot figures-viewer-{index}.png");

            var member = viewer.EnemyInstance()!;
            Assert.True(viewer.GetPoseIsActive());
            Assert.Equal((card.Weapon, index == 0), (member.GetWeaponComponent()!.WeaponDBInstance!.FriendlyID, member.GetWeapon()!.Host.Active));
            Assert.All(member.Host.AllBelow<Renderer>(), part => Assert.Equal((int)Layers.User_UI3D, part.Host.Layer));
            viewer.Release();
            game.Run("wait 0.1");
        }

        Assert.Equal(before, InUse());
        Assert.Empty(game.Problems);

        static string[] InUse() =>
            [.. SceneObject.All<PoolObject>().Where(pooled => pooled.ObjectPool is { IsBusy: true }).Select(pooled => pooled.Name)];
    }

    [Fact]
    public void The_skins_of_the_menus_are_not_taken_into_a_raid()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        CharacterSkinFactory? skin = null;
        UIAssetManager.Instance.SkinFactoryCache().GetSkinFactory("skin0007", built => skin = built);
        game.WaitUntil(() => skin != null, "the skin");

        game.StartMission("isle01");

        Assert.True(skin!.Prefab == null);
    }
}
