-- Echo on the frets: played on a guitar or clicked on the neck, both count alike.
local GuitarNeck = require "GuitarNeck"

GuitarPerformPanel = require("EchoStage").extend()

function GuitarPerformPanel:Prepare(play)
  self:SetBoard(GuitarNeck.new(self.transform:Search("Neck"), play.frets), Instrument.Guitar)
  self.waiter.tooHigh = "996641"
  self.waiter.tooLow = "996642"
  self.waiter.shifted = "990703"
  self.toClick = StrRes.GetText("996653")
end
