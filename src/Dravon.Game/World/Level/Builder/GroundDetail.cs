namespace Dravon;

/// <summary>
/// Fits one cell's ground to its place: a cliff above lower land, sand at the sea, plants where there is room.
/// </summary>
public sealed class GroundDetail : Script
{
    /// <param name="AtSea">It borders on water, and the island has no beach of its own.</param>
    /// <param name="Taken">Something stands or walks on it.</param>
    /// <param name="KeepLow">Nothing on it may hide its neighbours.</param>
    public readonly record struct Surroundings(
        GridLocation Location, bool AboveNeighbour, bool AtSea, bool Paved, bool Taken, bool KeepLow);

    /// <summary>The sand is made to meet the sea at this depth below the ground.</summary>
    const float ShoreDepth = 3.17f;

    /// <summary>Narrow enough for the surf, which the first ring of the sea carries, to show.</summary>
    const float ShoreWidth = 0.82f;

    /// <summary>How far from the middle of the cell plants stand.</summary>
    const float Scatter = 1.35f;

    public SceneObject? Cliff, Shore, Dress, Near;

    /// <summary>What a raid shows on the paving and on the cliff.</summary>
    public SceneObject? Slabs, Crags;

    /// <summary>The top of the cell, and what takes its place under a large building.</summary>
    public MeshHolder? Top;

    public Mesh? Paving;

    /// <summary>Ids of dressings. A free cell draws one from each list; "-" leaves it out.</summary>
    public string[] Trees = [], Undergrowth = [];

    Mesh? ownTop;
    Surroundings? shown;

    /// <summary>Null until the cell has been free.</summary>
    public SceneObject? Plants { get; private set; }

    /// <summary>Whether the cell has the size it has in a raid.</summary>
    bool IsNear => Transform.WorldScale.X > (1 + LevelBuilder.InGameGroundScalar) / 2;

    public void Show(Surroundings around)
    {
        if (shown == around)
            return;

        shown = around;
        Cliff.Alive?.Active = around.AboveNeighbour;
        Dress.Alive?.Active = !around.Taken;
        ShowCloseDetail(around.Paved);
        ShowShore(around.AtSea);
        if (Top != null && Paving != null)
        {
            ownTop = ownTop.Alive ?? Top.SharedMesh;
            Top.SharedMesh = around.Paved ? Paving : ownTop;
        }

        if (!around.Taken && Plants == null && Trees.Length + Undergrowth.Length > 0)
            Plants = Plant(around);
        Plants.Alive?.Active = !around.Taken;
    }

    // A mission builds its island switched off, so this comes after the cell was told what stands on it.
    protected override void OnCreated()
    {
        IslandDetail.ShowBelow(Host, IsNear);
        ShowCloseDetail(shown is { Paved: true });
    }

    void ShowCloseDetail(bool paved)
    {
        Near.Alive?.Active = IsNear && !paved;
        Slabs.Alive?.Active = IsNear && paved;
        Crags.Alive?.Active = IsNear;
    }

    void ShowShore(bool atSea)
    {
        if (Shore == null)
            return;

        Shore.Active = atSea;
        if (!atSea || LevelBuilder.Instance.QuadrantRoot.Alive is not { } island)
            return;

        var sea =
            island.Transform.Position.Y + (IsNear ? LevelBuilder.SeaLevelInMission : LevelBuilder.SeaLevelInEditor);
        var depth = (Transform.Position.Y - sea) / Transform.WorldScale.Y;
        Shore.Transform.LocalScale = new Vector3(ShoreWidth, depth / ShoreDepth, ShoreWidth);
    }

    /// <summary>The same cell always grows the same plants, at home and in a raid.</summary>
    SceneObject Plant(Surroundings around)
    {
        var luck = new Rand.RandClass(
            (ulong)((around.Location.Row * 7919L) + (around.Location.Column * 104729L) + int.MaxValue));
        var bed = new SceneObject("Plants");
        bed.Transform.SetParent(Transform, keepWorld: false);
        bed.Transform.Rotation = Quaternion.Euler(0, luck.RandomFloat(360), 0);
        Sow(Trees, Vector3.Forward, skip: around.KeepLow);
        Sow(Undergrowth, Vector3.Back, skip: false);
        LevelBuilder.Instance.LetTapsMeet(bed);
        return bed;

        void Sow(string[] choices, Vector3 side, bool skip)
        {
            var id = choices.Length == 0 ? "-" : choices[luck.RandomInt(choices.Length)];
            var (place, turn, size) = (luck.RandomFloat(0.5f, 1), luck.RandomFloat(360), luck.RandomFloat(0.85f, 1.2f));
            if (skip || id == "-"
                || DressingRef.CreateDressing(id, bed.Transform).Alive?.Transform.Alive is not { } plant)
                return;

            (plant.LocalPosition, plant.LocalRotation) = (side * Scatter * place, Quaternion.Euler(0, turn, 0));
            plant.LocalScale = new Vector3(size);
        }
    }
}
