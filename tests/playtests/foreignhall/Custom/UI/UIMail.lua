-- The mailbox.
local Mail = screen("UIMail")

function Mail:Show()
    local me = MainPlayer.Instance
    local msg = zarn.proto.msg
    local function letter(uuid, gift, forget)
        local mail = make(msg.MailInfo)
        mail.uuid_str, mail.id, mail.state, mail.title, mail.get_delete = uuid, 90, 1, "Hello", forget or 0
        if gift then
            local one = make(msg.KeyValueData)
            one.id, one.value = 2, 100
            mail.attachment = mail.attachment or make(msg.Attchment)
            table.insert(mail.attachment.attachment, one)
        end
        return mail
    end
    run("Mails", {
        { "the list", SOME, function() return me.MailList end },
        { "a new one", "m1", function()
            me:AddNewMail(letter("m1"))
            return me:GetMailByUUID("m1").uuid_str
        end },
        { "read without a gift", 4, function()
            me:ReadMail("m1")
            return me:GetMailByUUID("m1").state
        end, "READ_WITHOUT" },
        { "by its number", "m1", function() return me:GetMailByID(90) and me:GetMailUUIDByID(90) end },
        { "no mail", NONE, function() return me:GetMailByUUID("nobody's") end },
        { "a gift taken", 3, function()
            me:AddNewMail(letter("m2", true))
            me:ReadMail("m2")
            me:GetMailAttachment("m2")
            return me:GetMailByUUID("m2").state
        end, "READ_NOT_GET, then READ_GET" },
        { "gone once taken", NONE, function()
            me:AddNewMail(letter("m3", false, 1))
            me:GetMailAttachment("m3")
            return me:GetMailByUUID("m3")
        end },
        { "open the box", ANY, function() Wire.ask("UIMail", 4608, 4609, {}, function(answer) return #answer[2] == 1 and #me.MailList == 1 end) end },
        { "read by message", ANY, function() Wire.ask("UIMail", 4611, 4612, { { 1, "m1" } }, function(answer) return answer[2][1] == "m1" end) end },
        { "take by message", ANY, function() Wire.ask("UIMail", 4613, 4614, { { 1, "m2" } }, function(answer) return answer[2][1] == "m2" end) end },
        { "throw away", ANY, function() Wire.ask("UIMail", 4617, 4618, { { 1, "m1" }, { 1, "m2" } }, function(answer) return #answer[2] == 2 end) end },
    })
end

return Mail
