/*
 * Builds a hexagonal island from packaged models into the loaded sample scene. Cells have two
 * coordinates, q and r; Distance, Level and Cell turn these into steps from the middle, a height
 * and a place in the world. Build seeds the random numbers, lays the ground cell by cell with its
 * plants, then sets the buildings of Town and tints guns and soldiers. Ground and buildings both
 * take their place from Cell, so they stand at the same height.
 */
namespace Dravon.Engine.Tests;

/// <summary>A home island as the game will show it, made of the game's own models. The bench draws it too.</summary>
static class SampleIsland
{
    const string Models = "Assets/Models/";
    const int Radius = 6;

    static readonly (string Model, int Q, int R, float Heading)[] Town =
    [
        ("hq_b", 0, 0, 0), ("goldmine_b", -2, 2, -14), ("goldmine_a", 3, 0, 16), ("oilpump_b", -2, 0, -8),
        ("oilpump_a", -3, 1, 0), ("still_b", 2, -1, 0), ("vault_b", 2, 1, 12), ("guard_shed_a", -2, 4, -14),
        ("lantern_b", 0, -3, 0), ("gun_sprinkler_b", 1, 3, -8), ("gun_kettle_a", -4, 3, 20), ("vat_b", 3, -2, 0),
        ("oiltank_b", -2, -1, -10), ("gun_coil_a", 3, -4, -30),
    ];

    static readonly (int Q, int R)[] Path =
        [(0, 2), (0, 3), (1, 2), (-1, 3), (0, 4), (0, 5), (1, 1), (-1, 2), (0, 6), (-1, 4), (2, 0), (-2, 3)];

    /// <summary>
    /// The six steps to adjoining cells; each has a Distance of 1 from the middle.
    /// </summary>
    static readonly (int Q, int R)[] Neighbours = [(1, 0), (1, -1), (0, -1), (-1, 0), (-1, 1), (0, 1)];

    public static void Build()
    {
        Scene.Load("SampleIsland");
        (Atmosphere.Fog, Atmosphere.FogDensity) = (true, 0.0007f);
        // The seed makes the island come out the same each time. Draws are used up in cell order,
        // and built or trodden cells draw none, so a change to Town or Path also alters the plants
        // of later cells.
        Rng.Seed(4);
        for (var q = -Radius; q <= Radius; q++)
        {
            for (var r = -Radius; r <= Radius; r++)
            {
                // The square of 13 by 13 cells is trimmed to a hexagon of 127.
                if (Distance(q, r) <= Radius)
                    AddCell(q, r);
            }
        }

        foreach (var (model, q, r, heading) in Town)
        {
            var building = Place("Buildings/" + model, Cell(q, r), heading);
            if (!model.StartsWith("gun", StringComparison.Ordinal))
                continue;

            foreach (var renderer in building.AllBelow<Renderer>())
                renderer.Material!.Set("_TintColor", Colour.Parse("#62aef4"));
        }

        foreach (var soldier in SceneObject.All<SkinnedRenderer>())
            soldier.Material!.Set("_TintColor1", Colour.Parse("#fc003e"));
    }

    /// <summary>
    /// Steps between a cell and the middle: (2, -3) gives (2 + 3 + 1) / 2 = 3.
    /// </summary>
    static int Distance(int q, int r) => (Math.Abs(q) + Math.Abs(r) + Math.Abs(q + r)) / 2;

    /// <summary>
    /// The result is 0 or 1. A cell with both q and r at -3 or below is at least six steps out and
    /// falls to the last case, so the two terms never add up to 2. The outer ring stays at 0.
    /// </summary>
    static int Level(int q, int r) => Distance(q, r) switch
    {
        <= 1 => 1,
        < Radius => (r <= -3 ? 1 : 0) + (q <= -3 && r <= -1 ? 1 : 0),
        _ => 0,
    };

    /// <summary>
    /// Adjoining centres lie 5.196 apart, and q grows towards negative x. The division by 2f shifts
    /// odd columns by half a cell: (1, 3) lands at x = -4.5, z = 5.196 * 3.5 = 18.186.
    /// </summary>
    static Vector3 Cell(int q, int r) => new(-4.5f * q, 2 * Level(q, r), 5.196f * (r + q / 2f));

    static void AddCell(int q, int r)
    {
        var built = Distance(q, r) <= 1 || Array.Exists(Town, building => (building.Q, building.R) == (q, r));
        var trodden = Path.Contains((q, r));
        var ground = Place("Ground/BPLT/" + (built ? "Paved" : trodden ? "P01" : Rng.Value < 0.7f ? "G01" : "G02"),
            Cell(q, r), 0);
        // A cliff shows where a neighbour is lower or off the island: (0, 1) has one because (0,
        // 2) lies lower, while (0, 0) has none. Tiles without a Cliff part are passed over.
        ground.Below("Cliff").Alive?.Active =
            Array.Exists(Neighbours, step =>
                Distance(q + step.Q, r + step.R) > Radius || Level(q + step.Q, r + step.R) < Level(q, r));
        if (built || trodden)
            return;

        // The last condition draws a random number only when the first two fail and r is below -1.
        var wild = Distance(q, r) == Radius || (Distance(q, r) == Radius - 1 && r < 2) || (r < -1 && Rng.Value < 0.5f);
        string[] kinds = wild
            ? ["tree_tall", "tree_small", "tree_tall", "bush", "rocks"]
            : ["bush", "tuft_a", "rocks", "tree_small"];
        // Wild cells get two plants, others none or one, as the upper bound is left out.
        for (var plants = wild ? 2 : Rng.Range(0, 2); plants > 0; plants--)
        {
            var aside = Rng.OnCircle * Rng.Range(0.6f, 2f);
            Place("Dressing/BPLT/" + kinds[Rng.Range(0, kinds.Length)], Cell(q, r) + new Vector3(aside.X, 0, aside.Y),
                Rng.Range(0, 360))
                .Transform.LocalScale = new Vector3(Rng.Range(0.85f, 1.3f));
        }
    }

    static SceneObject Place(string model, Vector3 at, float heading)
    {
        // The parts are switched off on the copy, so the loaded template keeps them.
        var placed = Packaged.Load<SceneObject>(Models + model)!.Copy(at, Quaternion.Euler(0, heading, 0));
        foreach (var part in (string[])["Near", "NearSlabs", "NearCrags"])
            placed.Below(part).Alive?.Active = false;
        return placed;
    }
}
