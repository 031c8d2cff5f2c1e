namespace Dravon.Cards;

/// <summary>The numbers that mark a deployment's staff. 0 marks nobody: it is what every other profile has.</summary>
public readonly record struct StaffRule(int Administrator, int Tester)
{
    public bool IsAdministrator(Profile profile) => Administrator != 0 && profile.NGC4826 == Administrator;

    public bool IsTester(Profile profile) => Tester != 0 && profile.NGC7293 == Tester;
}
