-- Stands in for the script of an item that has none on the client: what it does, the server decides.
function main()
    return 0
end
