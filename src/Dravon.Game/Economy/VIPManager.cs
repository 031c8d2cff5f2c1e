namespace Dravon;

/// <summary>The levels that VIP points reach, and what each of them grants.</summary>
public sealed class VIPManager : MonoSingletonAuto<VIPManager>
{
    public enum RewardBuff
    {
        None,
        PvPFreeEnemy,
        MissionLootBoost,
    }

    const int LevelsWithSprite = 6;

    VIPInfo[] vipInfoList = [];
    List<VIPLevelInfo> vipLevelInfo = [];

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<DataList<VIPInfo>>(VIPInfo.FileName, file => Load(file.Data));

    /// <summary>Rows that follow each other with the same points are one level.</summary>
    public void Load(params VIPInfo[] rows)
    {
        vipInfoList = rows;
        List<VIPLevelInfo> levels = [];
        foreach (var row in rows.SkipWhile(row => row.Points == -1))
        {
            if (levels.LastOrDefault()?.Points != row.Points)
                levels.Add(new VIPLevelInfo(row.Points));
            levels[^1].Buffs.Add(new VIPLevelInfo.BuffInfo(row.Code, row.Value1, row.TipText));
            levels[^1].Texts.Add(row.Text);
        }

        vipLevelInfo = [.. levels.OrderBy(level => level.Points)];
        foreach (var (index, level) in vipLevelInfo.Index())
            level.AllBuffs.AddRange([.. GetLevelInfo(index)?.AllBuffs ?? [], .. level.Buffs]);
    }

    public IReadOnlyList<VIPLevelInfo> GetLevelInfo() => vipLevelInfo;

    /// <param name="vipLevel">Counted from 1.</param>
    public VIPLevelInfo? GetLevelInfo(int vipLevel) => vipLevelInfo.ElementAtOrDefault(vipLevel - 1);

    public int GetVIPLevel(int vipPoints) => vipLevelInfo.Count(level => level.Points <= vipPoints);

    /// <inheritdoc cref="GetPlayerIsVIPMember"/>
    public bool GetPlayerVIPStatus(out int vipLevel)
    {
        vipLevel = GetVIPLevel(ProfileManager.Instance.VIP());
        return GetPlayerIsVIPMember();
    }

    /// <summary>Everybody is a member; only the levels differ.</summary>
    public bool GetPlayerIsVIPMember() => true;

    /// <summary>What a captain's name stands with; empty for who has no points.</summary>
    public string CrestOf(int vipPoints) => vipPoints > 0 ? GetVIPLevelAtlasSprite(GetVIPLevel(vipPoints)) : "";

    public string GetVIPLevelAtlasSprite(int vipLevel) => $"VIP_{Math.Clamp(vipLevel, 1, LevelsWithSprite)}";

    public bool GetHasBuff(RewardBuff buff) => GetHasBuff(buff, out _);

    /// <param name="value1">That of the lowest level which grants the buff.</param>
    public bool GetHasBuff(RewardBuff buff, out float value1)
    {
        var code = buff switch
        {
            RewardBuff.PvPFreeEnemy => VIPInfo.PvPFreeEnemy,
            RewardBuff.MissionLootBoost => VIPInfo.MissionLootBoost,
            RewardBuff.None => null,
        };
        var granted = code == null ? null : VIPInfo.Granted(vipInfoList, code, ProfileManager.Instance.VIP());
        value1 = granted ?? 0;
        return granted != null;
    }

    /// <summary>One level, reached with so many points.</summary>
    public sealed record VIPLevelInfo(int Points)
    {
        public List<BuffInfo> Buffs { get; } = [];

        /// <summary>Those of the levels below, lowest first, and then its own.</summary>
        public List<BuffInfo> AllBuffs { get; } = [];

        public List<string> Texts { get; } = [];

        public sealed record BuffInfo(string Code, float Value1, string TipText);
    }
}
