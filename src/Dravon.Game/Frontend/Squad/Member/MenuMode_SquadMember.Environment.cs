namespace Dravon;

// The boathouse around the stages. It stays loaded as long as the front end.
public partial class MenuMode_SquadMember
{
    readonly List<Scenery> environment = [];
    Scenery? floor;

    protected bool EnvironmentIsShowing { get; private set; }

    protected virtual Steps LoadEnvironment()
    {
        if (floor != null)
            yield break;

        var interior = AddScenery("EnvironmentInterior", "PF_INT_InteriorCharacterScreen");
        yield return Wait.For(interior.Load());
        interior.Show(true);
        floor = AddScenery("Floor_CharacterSelect", "PF_INT_FloorCharacterSelect");
        yield return Wait.For(floor.Load());
    }

    /// <summary>It is released with the screen.</summary>
    protected Scenery AddScenery(string parent, string template)
    {
        environment.Add(new(UiScene.Need(parent), template));
        return environment[^1];
    }

    void ReleaseEnvironment()
    {
        environment.ForEach(piece => piece.Release());
        environment.Clear();
        (floor, EnvironmentIsShowing) = (null, false);
    }

    /// <summary>A room or a floor, loaded once and put under its place in the scene.</summary>
    protected sealed class Scenery(SceneObject parent, string template)
    {
        const string Folder = "Assets/Content/Base/Environments/Placements/INT_Interiors/";

        AssetRef? asset;

        public SceneObject? Copy { get; private set; }

        /// <summary>It stays hidden until it is shown.</summary>
        public Steps Load()
        {
            yield return asset = AssetManager.LoadAsset($"{Folder}{template}.prefab");
            Copy = Helper.InstanceAsset(parent, asset);
            Copy.Alive?.SetLayer(parent.Layer, below: true);
            Show(false);
        }

        public void Show(bool shown) => Copy.Alive?.Active = shown;

        public void Release()
        {
            EngineObject.Destroy(Copy);
            asset?.UnloadAsset();
            (Copy, asset) = (null, null);
        }
    }
}
