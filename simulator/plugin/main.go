// The plug-in of a simulated device, in Go like those of real devices: a program that judges whether layers fit. The
// console tells it the state of the device, and asks it by the functions that it registers.
package main

import (
	"encoding/json"
	"strings"
	"syscall/js"
)

// What goes wrong with this plug-in. The simulator writes the name of a fault over this text, so there is one file for
// all of them, and the text must stand in it only once.
var fault = "fault: none      "

const (
	programme = 2
	preview   = 4
)

type (
	record map[string]any
	list   []any
)

var told caches

func main() {
	if !hasFault("incomplete") {
		register()
	}
	select {}
}

func hasFault(name string) bool { return strings.TrimSpace(fault) == "fault: "+name }

func register() {
	methods := js.Global().Get("_instance").Get("methods")
	for name, answer := range map[string]func(args []js.Value) any{
		"initAssessParam":      func(args []js.Value) any { return toReply(nil, told.init(args[0].String())) },
		"updateResourceCache":  func(args []js.Value) any { return toReply(nil, told.update(args[0].String(), args[1].Int())) },
		"assessLayersResource": assess,
		"getSlotResource":      func([]js.Value) any { return toReply(list{record{"resourceLayerInfo": listScreens()}}, nil) },
		"getCacheParam":        func([]js.Value) any { return toText(record{"layerCache": told.layerText}) },
	} {
		answer := answer
		methods.Call("set", name, js.FuncOf(func(_ js.Value, args []js.Value) any { return answer(args) }))
	}
}

func toText(value any) any {
	text, err := json.Marshal(value)
	if err != nil {
		return nil
	}
	return string(text)
}

func toReply(data any, err error) any {
	if err != nil {
		return toText(record{"code": 1, "message": err.Error()})
	}
	if data == nil {
		return toText(record{"code": 0})
	}
	return toText(record{"code": 0, "data": data})
}

func assess(args []js.Value) any {
	if hasFault("silent") {
		return nil
	}
	if hasFault("throwing") {
		panic("as the simulator wants it")
	}
	for hasFault("looping") {
	}
	for hasFault("hungry") {
		eat()
	}
	var asked []toldLayer
	if err := json.Unmarshal([]byte(args[0].String()), &asked); err != nil {
		return toReply(nil, err)
	}
	for _, err := range told.unread {
		return toReply(nil, err)
	}
	data := list{}
	replacesRegions := len(args) > 1 && args[1].Truthy()
	for _, v := range judgeLayers(told.known, told.readLayers(asked, true), told.outputs, told.cards, replacesRegions) {
		interfaces := list{}
		for _, id := range v.interfaces {
			interfaces = append(interfaces, record{"interfaceId": id})
		}
		item := record{"state": v.state, "needResource": 1, "interfaces": interfaces}
		if v.layerID != 0 {
			item["layerId"] = v.layerID
		}
		data = append(data, item)
	}
	return toReply(data, nil)
}

var eaten [][]byte

// Takes 64 MB for good. A page of memory is only taken once it is written.
func eat() {
	const size, page = 64 << 20, 4096
	food := make([]byte, size)
	for i := 0; i < size; i += page {
		food[i] = 1
	}
	eaten = append(eaten, food)
}

// Tells how much of its cards each region of a screen uses.
func listScreens() list {
	screens := list{}
	for _, s := range told.screens {
		regions := list{}
		for _, region := range []int{programme, preview} {
			subcards := list{}
			for _, limit := range told.cards {
				if !drives(limit.slotID, s.GUID) {
					continue
				}
				use := countUse(told.known, told.outputs, limit.slotID, s.GUID, region)
				subcards = append(subcards, record{
					"slotId": limit.slotID, "totalCount": countPlaces(use, limit), "usedCount": use.layers,
					"mainTotalCount": limit.mainLayers, "mainUsedCount": use.mainLayers, "capacityMode": 0,
				})
			}
			regions = append(regions, record{"sceneType": region, "subcards": subcards})
		}
		screens = append(screens, record{"screenGuid": s.GUID, "screenId": s.ScreenID, "resources": regions})
	}
	return screens
}

func drives(slotID int, screen string) bool {
	for _, o := range told.outputs {
		if o.slotID == slotID && o.screen == screen {
			return true
		}
	}
	return false
}
