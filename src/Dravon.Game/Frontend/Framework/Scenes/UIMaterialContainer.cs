namespace Dravon;

/// <summary>The materials of the icons that stand for kinds of guards.</summary>
public sealed class UIMaterialContainer
{
    public Material?[] Material_GruntIcon = [];
    public Material?[] Material_AlternateGruntIconA = [];
    public Material?[] Material_AlternateGruntIconB = [];
    public Material?[] Material_CommanderIcon = [];
    public Material?[] Material_BossIcon = [];
}
