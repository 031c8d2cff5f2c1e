namespace Dravon;

/// <summary>A cell that sinks and fades because it is in the camera's way, or wilderness that only sinks.</summary>
/// <param name="cell">Null for wilderness.</param>
public sealed class BlockingCell(
    GridCell? cell, SceneObject obj, float originalHeight, float newHeight, List<BlockingCellShaderSwitch> shaderSwitch)
{
    public enum BlockingType
    {
        /// <summary>Between the camera and the place from which the squad attacks.</summary>
        OnAttack = 1,

        /// <summary>A decoration that the camera would fly through.</summary>
        OnRoute,
    }

    /// <summary>A decoration is gone within the first distance from the camera, and whole beyond the second.</summary>
    const float FadedDistance = 15, WholeDistance = 20;

    /// <summary>The drums of a hut that cannot be seen would stop shots, and burst into flames out of nowhere.</summary>
    readonly DamageLevel[] breakable = cell.Alive?.BuildingObj.Alive?.AllBelow<DamageLevel>(inactive: false) ?? [];

    readonly EnemyBaseSpawn[] posts = cell.Alive?.BuildingObj.Alive?.AllBelow<EnemyBaseSpawn>() ?? [];

    /// <summary>
    /// Whose people are switched off: a wall's throwers would stand idle beside the squad. Guns fade with their building,
    /// and fire on from afar.
    /// </summary>
    readonly List<EnemyBaseSpawn> vacated = [];

    int blockingTypes;
    float lastAttackBlend;

    /// <summary>From one lowered height to another, when it blocks two attacks in a row.</summary>
    (float From, float To)? destHeightBlend;

    public GridCell? Cell => cell;

    public SceneObject Obj => obj;

    /// <summary>The last search has found it in the way.</summary>
    public bool Active { get; set; }

    /// <summary>From 0 for whole to 1 for invisible.</summary>
    public float Blend { get; private set; }

    public void Mark(BlockingType type, float height)
    {
        if (height != newHeight)
            destHeightBlend ??= (newHeight, height);
        blockingTypes |= 1 << (int)type;
        Active = true;
    }

    /// <param name="lowering">From 0 to 1 along the camera's way: blockers go down by it, former ones up.</param>
    public void Update(float lowering, Vector3 cameraPos)
    {
        var sunk = lastAttackBlend = Active ? MathF.Max(lastAttackBlend, lowering) : 1 - lowering;
        var near = Is(BlockingType.OnRoute) && obj != null
            ? Maths.InverseLerp(WholeDistance, FadedDistance, (obj.Transform.Position - cameraPos).Flat.Length())
            : 0;
        Blend = MathF.Max(Is(BlockingType.OnAttack) ? sunk : 0, near);

        if (destHeightBlend is var (from, to))
        {
            newHeight = Maths.Lerp(from, to, lowering);
            if (lowering >= 1)
                destHeightBlend = null;
        }

        SetHeight(Maths.Lerp(originalHeight, newHeight, sunk));
        foreach (var material in shaderSwitch)
            material.Fade(1 - Blend);
        SwitchContents(Blend < 1);
    }

    public void Restore()
    {
        SetHeight(originalHeight);

        // Backwards, because only a renderer's first switch has seen it as it was.
        for (var i = shaderSwitch.Count - 1; i >= 0; i--)
            shaderSwitch[i].Restore();
        SwitchContents(true);
    }

    static void Lift(SceneObject? piece, float height)
    {
        if (piece != null && piece.Transform.Position is var position && position.Y != height)
            piece.Transform.Position = position with { Y = height };
    }

    void SwitchContents(bool on)
    {
        foreach (var part in breakable)
            part.Alive?.Host.Active = on;
        if (on)
        {
            foreach (var post in vacated)
                post.Alive?.Enemy.Alive?.Host.Active = true;
            vacated.Clear();
            return;
        }

        foreach (var post in posts)
        {
            if (post.Alive?.Enemy.Alive?.Host.Active != true
                || post.EnemyController.Alive?.AiBrain.Alive?.Type == AIBrain.EnemyType.Turret)
                continue;

            post.Enemy!.Host.Active = false;
            vacated.Add(post);
        }
    }

    bool Is(BlockingType type) => (blockingTypes & 1 << (int)type) != 0;

    void SetHeight(float height)
    {
        Lift(cell == null ? obj : cell.GroundObj, height);
        Lift(cell.Alive?.BuildingObj, height);
    }
}

/// <summary>One material of a <see cref="BlockingCell"/>, which is see-through for a while.</summary>
/// <param name="newShader">Null for a material that can fade with its own.</param>
/// <param name="validShader">False for one that only casts a shadow: it is left as it is.</param>
public sealed class BlockingCellShaderSwitch(
    MeshRenderer renderer, int materialIndex, Shader? newShader, bool validShader)
{
    static readonly int TintColor = Shader.Id("_TintColor");

    Shader? oldShader;
    Colour oldColour;
    bool shaderSwitched, rendererActive;

    /// <summary>The renderer's own copy, so that others who share the material are not touched.</summary>
    Material? Material => validShader ? renderer.MaterialAt(materialIndex) : null;

    public void Fade(float alpha)
    {
        if (renderer == null || (!shaderSwitched && alpha >= 1))
            return;

        if (!shaderSwitched)
            Switch();
        Material.Alive?.Set(TintColor, oldColour with { A = alpha });
        renderer.Enabled = rendererActive && alpha > 0;
    }

    public void Restore()
    {
        if (renderer == null || !shaderSwitched)
            return;

        if (Material.Alive is { } material)
        {
            material.Shader = oldShader.Alive ?? material.Shader;
            material.Set(TintColor, oldColour);
        }

        renderer.Enabled = rendererActive;
    }

    void Switch()
    {
        (shaderSwitched, rendererActive) = (true, renderer.Enabled);
        if (Material.Alive is not { } material)
            return;

        oldColour = material.Has(TintColor) ? material.GetColour(TintColor) : Colour.White;
        if (newShader != null)
            (oldShader, material.Shader) = (material.Shader, newShader);
    }
}
