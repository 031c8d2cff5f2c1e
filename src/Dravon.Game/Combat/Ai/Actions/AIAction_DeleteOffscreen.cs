namespace Dravon;

/// <summary>Removes a character who has left the picture, or who never came into it.</summary>
public sealed class AIAction_DeleteOffscreen : AIAction
{
    const float UnseenSeconds = 5;

    /// <summary>The margins, in pictures, beyond which it has left and within which it has come.</summary>
    public float OffscreenValue = 0.3f, OnscreenValue = 0.2f;

    bool hasBeenOnScreen;
    float offscreenTimer;

    public override string ActionTokenName => "deleteoffscreen";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (hasBeenOnScreen, offscreenTimer) = (false, 0);
    }

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate()
    {
        hasBeenOnScreen |= OwnerBrain.IsOnScreen(OnscreenValue, OnscreenValue);
        offscreenTimer += Clock.Delta;
        if (!(hasBeenOnScreen
            ? OwnerBrain.IsOffScreen(Playfield.Beside + OffscreenValue, OffscreenValue)
            : offscreenTimer > UnseenSeconds))
            return;

        // His wave and his building must not wait for one who is gone.
        if (!OwnerBrain.IsDead)
        {
            if (OwnerBrain.SpawnNode.Alive is EnemyBaseSpawn spawn)
                spawn.OnSpawnedEnemyDestroyed();
            Fighter.Alive?.SignalActionSceneOnDeath();
            OwnerBrain.OwnerBuilding.Alive?.OnEnemyDeath(Fighter);
        }

        OwnerBrain.HandleRemoval();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()} Norm [{OwnerBrain.VNormalisedScreen.X:0.00} {OwnerBrain.VNormalisedScreen.Y:0.00}]"
        + $" been On {hasBeenOnScreen}";
}
