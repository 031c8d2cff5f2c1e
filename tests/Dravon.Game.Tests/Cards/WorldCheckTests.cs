using Dravon.ContentTool;

namespace Dravon.Game.Tests;

public class WorldCheckTests
{
    [Fact]
    public void The_world_keeps_all_its_rules() => Assert.Empty(WorldCheck.Problems(Text));

    [Theory]
    [InlineData("AllTheCards2", "\"levelUpID\":\"buildingHQ_3\"", "\"levelUpID\":\"buildingHQ_1\"", "circle")]
    [InlineData("AllTheCards2", "\"levelUpID\":\"buildingHQ_3\"", "\"levelUpID\":\"buildingGunKettle_3\"", "buildingHQ_2: \"buildingGunKettle_3\" belongs to another card")]
    [InlineData("AllTheCards2", "\"baseID\":\"buildingGoldMine\"", "\"baseID\":\"buildingGunKettle\"", "buildingGoldMine_0: \"buildingGunKettle\" belongs to another card")]
    [InlineData("AllTheCards2", "commodityGold:600000", "commodityGold:1600000", "no store of level 7 holds 1600000")]
    [InlineData("AllTheCards2", "[\"3:1\",\"6:2\"]", "[\"4:1\",\"6:2\"]", "buildingGunKettle_0: it must require the level")]
    [InlineData("AllTheCards2", "commodityGold:7500000", "commodityGold:3600000", "buildingHQ_15: its next level stores less")]
    [InlineData("AllTheCards2", "\"hitPoints\":", "\"hitpoints\":", "nothing reads this key")]
    [InlineData("AllTheCards2", "commodityGold:2500", "commodityGould:2500", "commodityGould")]
    [InlineData("AllTheCards2", "commodityOil:", "commodityOil:_", "commodityOil:_")]
    [InlineData("AllTheCards2", "\"rarity\":\"Common\"", "\"rarity\":\"Comon\"", "server/AllTheCards2.JSON(65): squad0001: there is no rarity \"Comon\"")]
    [InlineData("AllTheCards2", "\"packGroup\":\"Blue\"", "\"packGroup\":\"Bleu\"", "no pack draws from the packGroup \"Bleu\"")]
    [InlineData("QuorlLocalisedText_en", "\"CNUMBER_squad0001\"", "\"CNUMBER_squad001\"", "no English text \"CNUMBER_squad0001\"")]
    [InlineData("AllTheMissions", "\"islandIndex\":2,", "\"islandIndex\":1,", "has its plot 1 already")]
    [InlineData("AllTheMissions", "buildingGoldMine_1:11:13:0", "buildingGoldMine_1:10:11:0", "on another")]
    [InlineData("AllTheMissions", "\"numPathBuildings\":[3]", "\"numPathBuildings\":[2]", "way 0 passes 3 buildings")]
    [InlineData("AllTheMissions", "hqLevel:2", "townLevel:2", "townLevel")]
    [InlineData("AllTheMissions", "commodityGold:0", "commodityGold:none", "commodityGold:none")]
    [InlineData("AllTheMissions", "[\"commodityMedalBlue:30\",", "[", "boot1 stage 1: the map shows the first reward")]
    [InlineData("AllTheMissions", "\"displayReward\":[\"commodityGem\"]", "\"displayReward\":[\"commodityGold\"]", "isle05 stage 1: the map shows other goods")]
    [InlineData("AllTheMissions", "10080,\"playSched\":10080", "10080", "boss1: comes again and again")]
    [InlineData("AllTheMissions", "\"hash\":\"ladA\"", "\"hash\":\"ladA\",\"cycleTime\":9", "drive out the resource base")]
    [InlineData("ArchipelagoMaps", "12,0,0,0,0,0,11,0,11,9", "12,0,0,0,0,0,11,2,11,9", "row 5, column 7 hides the sign")]
    [InlineData("Quests", "missionladD_TotalWon>=4", "missionladD_Stage>=4", "q45: missionladD_Stage begins anew")]
    [InlineData("Weapons", "\"projectileID\":\"dart\"", "\"projectileID\":\"dirt\"", "dirt")]
    [InlineData("Weapons", "\"spread\":", "\"spreed\":", "nothing reads this key")]
    [InlineData("ProjectilePatterns", "A:-42,A+:14", "A:-42,A++14", "no pattern item \"A++14\"")]
    [InlineData("EnemyDecks", "enemy:turret_RED", "enemy:turret_RDE", "no enemy \"turret_RDE\"")]
    [InlineData("GeneralBuffCards", "SquadROF", "SquadRate", "no stat \"SquadRate\"")]
    [InlineData("SquadSkills", "ReviveSquad", "Revive", "no extra effect \"Revive\"")]
    [InlineData("SquadSkills", "circle:", "ring:", "a shape and a size")]
    [InlineData("QuorlLocalisedText_en", "<ATKCOUNT>\u00a0times a raid", "often", "skillHaste: its text does not say how often")]
    [InlineData("AIBehaviour", "death2", "death3", "no action \"death3\"")]
    [InlineData("StarterProfile", "\"Y\":[13,", "\"Y\":[5,", "off the open land")]
    [InlineData("ServerRules", "\"X\":[2],\"Y\":[11]", "\"X\":[2],\"Y\":[12]", "on the way from the pier")]
    [InlineData("Opponents", "\"6:16\",\"6:15\",", "\"6:16\",", "from pier to headquarters")]
    [InlineData("Opponents", "buildingGuardWave_1:6:14", "buildingGuardWave_1:7:15", "passes no building")]
    [InlineData("Leagues", "]", "", "Leagues.JSON")]
    public void A_slip_in_a_file_is_found_and_named(string file, string right, string wrong, string told) =>
        Assert.Contains(
            WorldCheck.Problems(name => name == $"{file}.JSON" ? Text(name).Replace(right, wrong) : Text(name)),
            problem => problem.Contains(told));

    [Fact]
    public void What_all_levels_have_from_their_base_is_told_once()
    {
        var told = WorldCheck.Problems(name => Text(name).Replace(
            "\"validAttributes\":[\"attributeTurRed_1:5\"]", "\"validAttributes\":[\"attributeTurRed_1:6\"]"));

        Assert.Contains("buildingGunKettle: there is no card \"attributeTurRed_6\"", Assert.Single(told));
    }

    static string Text(string file) => File.ReadAllText(Path.Combine(Repository.Content, "server", file));
}
