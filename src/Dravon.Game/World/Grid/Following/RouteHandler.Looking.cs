namespace Dravon;

public sealed partial class RouteHandler
{
    readonly record struct Sight(Vector3 Position, float Radius, int ID)
    {
        Box Box => new(Position, new Vector3(Radius));

        public Sight JoinedWith(Sight other)
        {
            var box = Box;
            box.Enclose(other.Box);
            return new Sight(box.Center, box.Extents.Length(), ID | other.ID);
        }
    }

    /// <summary>Turns towards the building under attack.</summary>
    public LookAtHandler LookAt { get; } = new();

    /// <summary>Turns towards the enemies, and towards the building when there are none.</summary>
    public LookAtHandler LookAt2 { get; } = new();

    public void UpdateLookAtTargeting(EnemyTargetGroup targetGroup)
    {
        Sight? enemies = targetGroup.GroupTargetID == 0
            ? null
            : new Sight(targetGroup.GroupTargetPos, targetGroup.GroupTargetRadius, targetGroup.GroupTargetID);

        Sight? building = null;
        var active = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true);
        if (active != null && active.GetLookAtTargetInfo(out var position, out var radius, out var id))
        {
            building = new Sight(position, radius, id);

            // A wall is shot at itself, so it has to stay in the picture with those who defend it.
            if (enemies != null && active.BuildingSubType == BuildingCardDefinition.BuildingSubTypeWall)
                building = enemies = building.Value.JoinedWith(enemies.Value);
        }

        Follow(LookAt, building);
        Follow(LookAt2, enemies ?? building);
    }

    static void Follow(LookAtHandler handler, Sight? sight)
    {
        if (sight is var (position, radius, id))
            handler.UpdateOverride(position, radius, radius, id);

        handler.Update();
        handler.Disable();
    }
}
