-- A character's figure at a level, from the three parameters of its row in the character table.
function GetNpcKeyData(series, level, key, base, perLevel, perSquare)
    return base + perLevel * level + perSquare * level * level
end
