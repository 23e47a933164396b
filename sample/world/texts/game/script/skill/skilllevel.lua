-- An attribute of a skill at a level. The skill's row gives up to three values with commas between them;
-- "12+3" is 12 at the first level and 3 more at each further one.
function GetSkillLevelData(setting, data, level)
    local values = gsub(data, "(%d+)%+(%d+)", function(first, step)
        return first + step * (%level - 1)
    end)
    return values
end
