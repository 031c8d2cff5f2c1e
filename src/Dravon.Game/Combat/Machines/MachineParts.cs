namespace Dravon;

/// <summary>What all machines do with the parts of their models.</summary>
public static class MachineParts
{
    extension(SceneObject machine)
    {
        /// <summary>All whose names hold the piece, in whatever case; none for an empty piece.</summary>
        public IEnumerable<Transform> PartsNamed(string piece) => machine.AllBelow<Transform>()
            .Where(part => piece.Length > 0 && part.Name.Contains(piece, StringComparison.OrdinalIgnoreCase));

        /// <summary>The first of this name, in whatever case.</summary>
        public Transform? PartNamed(string name) => machine.PartsNamed(name).FirstOrDefault(part => part.Name.Length == name.Length);
    }

    extension(Transform part)
    {
        /// <summary>It keeps its size in the world.</summary>
        public void MountOn(Transform mount)
        {
            part.SetParent(mount);
            (part.LocalPosition, part.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        }
    }

    /// <summary>Hangs a part into the timeline that lets it recoil, and the timeline where the part was.</summary>
    public static void HangIntoTimeline(Transform part, TimelineController timeline, TimelineThread thread)
    {
        timeline.Transform.SetParent(part.Parent);
        part.SetParent(thread.Transform);
    }

    public static SceneObject? ShowEffect(SceneObject? template, Transform at)
    {
        var effect = Pooled.Show(template, at.Position);
        effect.Alive?.Transform.Rotation = at.Rotation;
        return effect;
    }

    /// <summary>With a building, the rubble goes wherever that goes.</summary>
    public static void LeaveRubble(SceneObject? template, Transform at, BuildingController? building)
    {
        if (ShowEffect(template, at).Alive is { } rubble && building != null)
            rubble.Transform.SetParent(building.Transform);
    }
}
