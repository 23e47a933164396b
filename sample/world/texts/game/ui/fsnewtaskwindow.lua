-- What the quest log tells of a quest, by its TaskId in "uitasklist_vn.ini".

VILLAGE = 1
CLERK_STAGE = 1001  -- the task value that the clerk sets

CLERK_STAGES = {
    "Thư lại muốn ghi tên người mới. Hãy đến nghe <color=green>lệ làng<color>.",
    "Hãy nộp <color=green>Thư tay<color> cho Thư lại.",
    "Thư đã nộp. Hãy hỏi Thư lại để <color=green>lĩnh thưởng<color>.",
    "Đã hoàn thành. Tên ngươi đã có trong sổ làng.",
}

function Line(text)
    NewTask_DetailTextOut(0, text, 0)
end

-- A tap on it walks to that cell of the village.
function WalkLine(key, text, x, y)
    NewTask_AddNpcFindPath(0, key, VILLAGE, x, y)
    NewTask_DetailTextOut(key, "<color=cyan>" .. text .. "<color>", 1)
end

function newtaskrequestinfo(task)
    if task == 1 then
        Line("<color=white>Ghi tên vào sổ<color><enter>")
        Line(CLERK_STAGES[GetTask(CLERK_STAGE) + 1] .. "<enter>")
        WalkLine(1, "[Đến chỗ Thư lại]", 1710, 3296)
    elseif task == 2 then
        Line("<color=white>Đồng Cỏ<color><enter>")
        Line("Tiểu Yêu và Kiến Cát quấy phá ngay ngoài làng. Đó là nơi luyện võ vừa sức với người mới.<enter>")
        WalkLine(2, "[Ra cổng làng]", 1716, 3292)
    elseif task == 3 then
        Line("<color=white>Mỏ Hoang<color><enter>")
        Line("<color=red>Ngưu Ma<color> chiếm giữ mỏ đã lâu. Đủ sức rồi hãy nhờ lão lái đò đưa đi.<enter>")
        WalkLine(3, "[Ra bến đò]", 1675, 3311)
    end
end
