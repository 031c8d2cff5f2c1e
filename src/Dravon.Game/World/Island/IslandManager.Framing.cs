/*
 * Computes a camera pose and a zoom limit for viewing an island from a pier. GetPierCameraPosRot
 * derives distance, focus and yaw by trigonometry, and for a mission refines them by measuring
 * where the island's points land on the screen. It then pans to clear the bottom strip and backs
 * off while something is cut at the top. The searches pose the camera through TrialCamera, read an
 * error in pixels and halve a range until that error is small. Rotation is settled before they
 * start; only focus and distance change.
 */
namespace Dravon;

// Where a camera must stand to show an island from one of its piers. The searches move the real camera, and put it
// back.
public sealed partial class IslandManager
{
    const float CameraPitch = 45;
    /// <summary>
    /// Applies to the height-based distance of all islands, not only to missions.
    /// </summary>
    const float MissionViewShare = 0.75f;
    const float WidestPierSpread = 170 * Maths.DegToRad;
    const float FocusTowardsCentre = 0.75f;
    const float TolerancePixels = 5;
    /// <summary>
    /// Ten trials narrow the zoom search's 400 units to steps below one unit. The same number caps
    /// how often GetPierCameraPosRot steps back.
    /// </summary>
    const int SearchRounds = 10;
    const float ZoomRange = 200;
    const float LeastMaxDistance = 120, MaxDistanceFactor = 1.1f;
    /// <summary>
    /// Kept free at the top and again at the bottom while zooming: 216 pixels each in a window 1080
    /// high.
    /// </summary>
    const float ScreenBand = 0.2f;
    const float StepBack = 1.04f;

    /// <param name="nearScreenPosIdealY">The island's nearest point stays above this height, in pixels.</param>
    /// <param name="maxDist">How far the player may zoom out.</param>
    public static bool GetPierCameraPosRot(
        Camera camera3d, IslandCards islandCards, int pierID, float nearScreenPosIdealY,
        out Vector3 pos, out Quaternion rot, out float maxDist)
    {
        (pos, rot, maxDist) = (Vector3.Zero, Quaternion.Identity, 1);
        // On failure the out values keep the defaults set above. A halfWidth of zero is refused
        // because the distance is divided by it.
        var builder = LevelBuilder.Instance;
        var halfView = camera3d.FieldOfView / 2 * Maths.DegToRad;
        var halfWidth = (float)Window.Width / Window.Height * MathF.Tan(halfView);
        if (builder.Route?.GetPierInfoByID(pierID) is not { } pier
            || builder.GetGridCell(pier.Location).Alive is not { } pierCell
            || !builder.GetGridCellByBuildingCategory(
                BuildingCardDefinition.BuildingSubTypeHomeBase, islandCards, out var hq, out _)
            || !builder.GetIslandCentreRadius(out var centre, out var radiusX, out var radiusZ, out _, out var points)
            || halfWidth == 0)
            return false;

        var isMission = builder.GetIslandType() == LevelBuilder.IslandType.PvE;

        // The distance from which the ground between the island's near and far coast fills its share of the height.
        const float Pitch = CameraPitch * Maths.DegToRad;
        // These are ground offsets per unit of camera height, so their angles count from the
        // vertical. Pitch counts from the horizon and fits here only because both are 45 degrees;
        // another CameraPitch needs 90 minus the pitch. With a field of view of 60, far is tan
        // 67.5 = 2.41 and near is tan 22.5 = 0.41, so a radiusZ of 50 gives a distance of about
        // 70.7.
        var far = MathF.Tan(Pitch + (MissionViewShare * halfView));
        var near = MathF.Tan(Pitch - (MissionViewShare * halfView));
        var distanceForHeight = 2 * radiusZ / ((far - near) * MathF.Sin(Pitch));
        // A mission ignores the width here, since FrameIslandByZoom measures the sides later.
        // Other islands skip that search and need the larger distance at once.
        var distance = isMission ? distanceForHeight : MathF.Max(radiusX / halfWidth, distanceForHeight);
        var direction = (hq.Transform.Position - pierCell.Transform.Position).Flat.Normalized;
        var focus = Vector3.Lerp(pierCell.Transform.Position, centre, FocusTowardsCentre);
        if (isMission && builder.GetIslandPierSpreadAngle(centre) <= WidestPierSpread)
        {
            direction = Vector3.Forward;
            // Puts the near coast on the lower edge of the view share. In the example above the
            // camera is 50 high, and 50 * (1 - 0.41) - 50 moves the focus about 20.7 back from the
            // centre. The pier no longer influences the view in this branch.
            focus = centre + (direction * ((distance * MathF.Sin(Pitch) * (1 - near)) - radiusZ));
        }

        // Yaw counts from the Z axis towards X, hence X before Z: a direction of (1, 0, 0) gives
        // 90 degrees.
        rot = Quaternion.Euler(CameraPitch, MathF.Atan2(direction.X, direction.Z) * Maths.RadToDeg, 0);
        var camDir = rot * Vector3.Forward;
        if (isMission)
        {
            // The pans even out opposite margins, which changes the smallest margin that the zoom
            // went by, so the zoom runs again last.
            FrameIslandByZoom(camera3d, focus, camDir, ref distance, rot, points);
            FrameIslandByPanWidth(camera3d, ref focus, camDir, distance, rot, points);
            FrameIslandByPanHeight(camera3d, ref focus, camDir, distance, rot, points);
            FrameIslandByZoom(camera3d, focus, camDir, ref distance, rot, points);
        }

        // Only the coast points steer the pan; the tops of the buildings to fight count just for
        // the cut at the top. Stepping back shifts the nearest point on the screen, so each step
        // needs a new pan. Ten steps lengthen the distance by at most 48 percent.
        PanCameraToAvoidUI(camera3d, nearScreenPosIdealY, ref focus, camDir, distance, rot, points);
        List<Vector3> tops = [.. points, .. builder.Route.GetBuildingsToFight().Select(MapPin.TopOver)];
        for (var round = 0; round < SearchRounds && IsCutAbove(camera3d, focus - (camDir * distance), rot, tops); round++)
        {
            distance *= StepBack;
            PanCameraToAvoidUI(camera3d, nearScreenPosIdealY, ref focus, camDir, distance, rot, points);
        }

        pos = focus - (camDir * distance);
        maxDist = MathF.Max(LeastMaxDistance, MaxDistanceFactor * distance);
        return true;
    }

    /// <summary>
    /// Finds the distance at which the island just fits between the sides and the bands of the screen.
    /// </summary>
    public static void FrameIslandByZoom(
        Camera camera, Vector3 focusPos, Vector3 camDir, ref float d, Quaternion camRot, List<Vector3> islandPoints)
    {
        if (LevelBuilder.Instance.GetGrid == null)
            return;

        // The search looks for an offset to d from -200 to 200, starting at 0. A negative margin
        // means the island is too big, so the camera goes farther. If 0 gives -30 pixels, 100 is
        // tried next; if that leaves 80, then 50. Only a margin above 0 and below 5 is accepted,
        // so an accepted view never cuts into the bands. Without one, d stays unchanged.
        using var trial = new TrialCamera(camera, camRot);
        var (lower, upper) = (-ZoomRange, ZoomRange);
        for (var round = 0; round < SearchRounds; round++)
        {
            var extra = (lower + upper) / 2;
            trial.Position = focusPos - (camDir * (d + extra));
            var (before, after) = Margins(camera, islandPoints);
            var least = Vector2.Min(before, after);
            var margin = MathF.Min(least.X, least.Y - (ScreenBand * Window.Height));
            if (margin is > 0 and < TolerancePixels)
            {
                d += extra;
                return;
            }

            (lower, upper) = margin < 0 ? (extra, upper) : (lower, extra);
        }
    }

    public static void FrameIslandByPanWidth(
        Camera camera, ref Vector3 focusPos, Vector3 camDir, float d, Quaternion camRot, List<Vector3> islandPoints) =>
        focusPos += SearchPan(
            camera, focusPos - (camDir * d), camRot, Vector2.UnitX, 1, () => Imbalance(camera, islandPoints).X);

    public static void FrameIslandByPanHeight(
        Camera camera, ref Vector3 focusPos, Vector3 camDir, float d, Quaternion camRot, List<Vector3> islandPoints) =>
        focusPos += SearchPan(
            camera, focusPos - (camDir * d), camRot, Vector2.UnitY, 1, () => Imbalance(camera, islandPoints).Y);

    public static void PanCameraToAvoidUI(
        Camera camera, float nearScreenPosIdealY, ref Vector3 focusPos, Vector3 camDir, float d, Quaternion camRot,
        List<Vector3> islandPoints)
    {
        if (LevelBuilder.Instance.GetGrid.Alive is not { } grid || islandPoints.Count == 0)
            return;

        var start = focusPos - (camDir * d);
        // The point with the least depth along camDir is lowered to the ground, so the clearance
        // is measured there and not at the point's own height.
        var nearest =
            islandPoints.MinBy(point => Vector3.Dot(point - start, camDir)) with { Y = grid.Transform.Position.Y };
        using (new TrialCamera(camera, camRot) { Position = start })
        {
            // Enough room already means no pan, so this never pulls an island down. A search may
            // settle up to 5 pixels short of the wanted height.
            if (Clearance() > 0)
                return;
        }

        // Clearance grows as the camera backs away, while Imbalance grows as it moves up the
        // screen. The sense of -1 turns the move round, so that the error rises with the offset as
        // SearchPan requires.
        focusPos += SearchPan(camera, start, camRot, Vector2.UnitY, -1, Clearance);

        float Clearance() => camera.WorldToScreen(nearest).Y - nearScreenPosIdealY;
    }

    /// <summary>Halves its way along one axis of the screen until the error is small.</summary>
    /// <param name="sense">1 moves the camera with the offset on the screen, -1 against it.</param>
    /// <returns>The camera's move over the ground; zero if none was found.</returns>
    static Vector3 SearchPan(
        Camera camera, Vector3 start, Quaternion camRot, Vector2 axis, float sense, Func<float> error)
    {
        if (LevelBuilder.Instance.GetGrid.Alive is not { } grid)
            return Vector3.Zero;

        // The halving relies on an error that grows with the offset. The first offset is 0, so a
        // view that is good already yields a zero move.
        using var trial = new TrialCamera(camera, camRot) { Position = start };
        var ground = new Plane(Vector3.Up, -grid.Transform.Position.Y);
        var middle = new Vector2(Window.Width, Window.Height) / 2;
        var upper = Vector2.Dot(middle, axis);
        var lower = -upper;
        for (var round = 0; round < SearchRounds; round++)
        {
            var pixels = (lower + upper) / 2;
            var (from, to) = (camera.ScreenRay(middle), camera.ScreenRay(middle + (axis * pixels)));
            if (!from.Hits(ground, out var fromDistance) || !to.Hits(ground, out var toDistance))
                break;

            // Both hits lie on the level ground, so the move keeps the camera's height. With
            // height and rotation fixed, the same pixels span the same ground wherever the trial
            // stands, which is why the move can be added to start and not to the last position.
            var move = (to.At(toDistance) - from.At(fromDistance)) * sense;
            trial.Position = start + move;
            var off = error();
            if (MathF.Abs(off) < TolerancePixels)
                return move;

            (lower, upper) = off > 0 ? (lower, pixels) : (pixels, upper);
        }

        return Vector3.Zero;
    }

    /// <summary>Whether an island that makes room for the strip below it leaves the picture at the top.</summary>
    static bool IsCutAbove(Camera camera, Vector3 position, Quaternion rotation, List<Vector3> points)
    {
        using var trial = new TrialCamera(camera, rotation) { Position = position };
        return Margins(camera, points).After.Y < 0;
    }

    /// <returns>The free pixels to the left and below, and to the right and above.</returns>
    static (Vector2 Before, Vector2 After) Margins(Camera camera, List<Vector3> points)
    {
        // A margin turns negative when a point lies outside the window: pixels 100 to 2000 in a
        // width of 1920 give 100 before and -80 after.
        var (least, most) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var point in points)
        {
            var pixel = camera.WorldToScreen(point).XY;
            (least, most) = (Vector2.Min(least, pixel), Vector2.Max(most, pixel));
        }

        return (least, new Vector2(Window.Width, Window.Height) - most);
    }

    /// <summary>
    /// Positive when the island sits too far left or too low; zero when it is centred.
    /// </summary>
    static Vector2 Imbalance(Camera camera, List<Vector3> points)
    {
        var (before, after) = Margins(camera, points);
        return after - before;
    }

    /// <summary>Lends a camera to a search, and gives it back where it was.</summary>
    sealed class TrialCamera : IDisposable
    {
        readonly Transform camera;
        readonly Vector3 position;
        readonly Quaternion rotation;

        public TrialCamera(Camera lent, Quaternion trialRotation)
        {
            // The local pose is saved and restored, while trials set the world pose. Callers hold
            // this in a using, so an early return also puts the camera back.
            camera = lent.Transform;
            (position, rotation) = (camera.LocalPosition, camera.LocalRotation);
            camera.Rotation = trialRotation;
        }

        public Vector3 Position
        {
            get => camera.Position;
            set => camera.Position = value;
        }

        public void Dispose() => (camera.LocalPosition, camera.LocalRotation) = (position, rotation);
    }
}
