namespace Dravon;

/// <summary>The ragdolls that are ready and have not fallen yet.</summary>
public sealed class RagdollManager : MonoSingletonAuto<RagdollManager>
{
    readonly List<CharacterExplodeRagdoll> ragdollList = [];

    public IReadOnlyList<CharacterExplodeRagdoll> RagdollList => ragdollList;

    protected override void OnCreate() => EventManager.AddListener("OnLevelExit", (_, _) => ragdollList.Clear());

    public void AddRagdoll(CharacterExplodeRagdoll ragdoll) => ragdollList.AddUnique(ragdoll);

    public void RemoveRagdoll(CharacterExplodeRagdoll ragdoll) => ragdollList.Remove(ragdoll);
}
