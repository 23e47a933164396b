-- What the guide tells newcomers. An answer names behind its slash the function that goes on.
function OnCall()
    Say("Lần đầu đến Vân Khê phải không? Muốn biết điều gì cứ hỏi.", 4,
        "Đi lại thế nào?/TellWalking",
        "Chiến đấu thế nào?/TellFighting",
        "Nên đi đâu trước?/TellPlaces",
        "Ta đã rõ rồi./Leave")
end

function Tell(text)
    Say(text, 2, "Ta muốn hỏi thêm./OnCall", "Đa tạ./Leave")
end

function TellWalking()
    Tell("Chạm xuống đất gần mình để đi tới đó, hoặc giữ cần điều khiển bên trái. Bước vào vòng sáng là sang vùng khác.")
end

function TellFighting()
    Tell("Ra khỏi làng mới được động võ. Chạm vào quái để chọn, rồi bấm các nút võ công bên phải. Nhớ mang theo thuốc.")
end

function TellPlaces()
    Tell("Đồng Cỏ ở ngay ngoài làng, chỉ có Tiểu Yêu và Kiến Cát. Mỏ Hoang thì hiểm lắm, đủ sức hãy vào.")
end

function Leave()
end
