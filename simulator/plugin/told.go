package main

import "encoding/json"

// What the console tells a plug-in, as far as this one reads it. The names of fields match whatever their case.

// The caches, numbered as the console numbers them.
const (
	layerCache     = 1
	screenCache    = 2
	interfaceCache = 3
	cropCache      = 4
	canvasCache    = 6
)

const (
	typeBackground = 16
	typeLogo       = 32
	typeCut        = 128
	typeOsd        = 512

	sourceInput          = 2
	sourceCrop           = 8
	sourceSplice         = 9
	sourceInternal       = 11
	sourceDisk           = 13
	sourceLiveBackground = 20
)

type source struct{ SourceType, SourceID int }

type toldLayer struct {
	LayerID    int
	FillID     int
	LayerIDObj struct {
		Type, SceneType int
		ScreenGUID      string
	}
	Source struct {
		General source
		Primary *source
	}
	Window  rect
	Cutout  struct{ Enable int }
	CutFill *struct{ FillID *int }
}

type toldScreen struct {
	GUID     string
	ScreenID int
	Mosaic   struct {
		Outputs []struct {
			InterfaceID int
			Pos, Crop   rect
		}
	}
}

type toldInterface struct {
	InterfaceID    int
	InterfaceIDObj struct{ SlotID int }
	AuxiliaryInfo  struct {
		ConnectorInfo struct{ SubCardModelID, Capacity int }
	}
}

type toldCrop struct {
	CropID    int
	CropIDObj struct{ SourceID int }
}

type toldCanvas struct {
	CanvasID       int
	CanvasIDObj    struct{ SlotID int }
	SubCardModelID int
}

type counts struct{ LayerType, Count int }

// The simulated devices have the same resources in all modes, so the first one counts.
type layerModes struct {
	DeviceMode []struct {
		LayerMode []struct {
			Scene           []struct{ Unit []struct{ Count int } }
			MainLayerCounts struct{ LayerCount []counts }
			LayerTypeCounts struct{ LayerTypes []counts }
		}
	}
}

type cardConfig struct {
	ModelID  int
	Resource struct {
		Summary  struct{ DeviceModes []layerModes }
		MaxCount struct{ DeviceModes layerModes }
	}
}

// The caches as the console has told them, and what the rule needs of them.
type caches struct {
	layers     []toldLayer
	layerText  json.RawMessage
	screens    []toldScreen
	interfaces []toldInterface
	crops      []toldCrop
	canvases   []toldCanvas
	configs    []cardConfig
	// Why a cache could not be read. Nothing is judged until it comes again, in a form that can be.
	unread map[int]error

	known   []layer
	outputs []output
	cards   []card
}

func (c *caches) init(text string) error {
	payload := struct {
		Layers         json.RawMessage
		Screens        []toldScreen
		Interfaces     []toldInterface
		CropSources    []toldCrop
		Canvas         []toldCanvas
		SubCardConfigs []cardConfig
	}{}
	if err := json.Unmarshal([]byte(text), &payload); err != nil {
		return err
	}
	*c = caches{
		screens: payload.Screens, interfaces: payload.Interfaces, crops: payload.CropSources,
		canvases: payload.Canvas, configs: payload.SubCardConfigs, unread: map[int]error{},
	}
	return c.update(string(payload.Layers), layerCache)
}

func (c *caches) update(text string, cache int) error {
	var target any
	switch cache {
	case layerCache:
		c.layers, c.layerText = nil, json.RawMessage(text)
		target = &c.layers
	case screenCache:
		c.screens = nil
		target = &c.screens
	case interfaceCache:
		c.interfaces = nil
		target = &c.interfaces
	case cropCache:
		c.crops = nil
		target = &c.crops
	case canvasCache:
		c.canvases = nil
		target = &c.canvases
	default:
		return nil
	}
	if err := json.Unmarshal([]byte(text), target); err != nil {
		c.unread[cache] = err
		return err
	}
	delete(c.unread, cache)
	c.outputs, c.cards = nil, nil
	for _, s := range c.screens {
		c.readOutputs(s)
	}
	c.known = nil
	c.known = c.readLayers(c.layers, false)
	return nil
}

func (c *caches) findInterface(id int) toldInterface {
	for _, one := range c.interfaces {
		if one.InterfaceID == id {
			return one
		}
	}
	return toldInterface{}
}

func (c *caches) readOutputs(s toldScreen) {
	for _, o := range s.Mosaic.Outputs {
		known := c.findInterface(o.InterfaceID)
		slotID, modelID := known.InterfaceIDObj.SlotID, known.AuxiliaryInfo.ConnectorInfo.SubCardModelID
		for _, canvas := range c.canvases {
			if canvas.CanvasID == o.InterfaceID {
				slotID, modelID = canvas.CanvasIDObj.SlotID, canvas.SubCardModelID
				break
			}
		}
		place := rect{o.Pos.X + o.Crop.X, o.Pos.Y + o.Crop.Y, o.Crop.Width, o.Crop.Height}
		c.outputs = append(c.outputs, output{s.GUID, o.InterfaceID, slotID, place})
		c.addCard(slotID, modelID)
	}
}

func (c *caches) addCard(slotID, modelID int) {
	for _, known := range c.cards {
		if known.slotID == slotID {
			return
		}
	}
	limit := card{slotID: slotID}
	for _, config := range c.configs {
		if config.ModelID != modelID {
			continue
		}
		if modes := config.Resource.Summary.DeviceModes; len(modes) > 0 {
			limit.units = modes[0].DeviceMode[0].LayerMode[0].Scene[0].Unit[0].Count
		}
		maxima := config.Resource.MaxCount.DeviceModes.DeviceMode[0].LayerMode[0]
		limit.mainLayers = maxima.MainLayerCounts.LayerCount[0].Count
		for _, one := range maxima.LayerTypeCounts.LayerTypes {
			if one.LayerType == typeCut {
				limit.cutLayers = one.Count
			} else {
				limit.layers = one.Count
			}
		}
		break
	}
	c.cards = append(c.cards, limit)
}

func (c *caches) readLayers(told []toldLayer, isAsked bool) []layer {
	read := make([]layer, len(told))
	for i, t := range told {
		shown := t.Source.General
		if t.Source.Primary != nil {
			shown = *t.Source.Primary
		}
		read[i] = layer{
			id: t.LayerID, screen: t.LayerIDObj.ScreenGUID, region: t.LayerIDObj.SceneType, kind: t.findKind(),
			capacity: c.readCapacity(shown), isKeyed: t.Cutout.Enable != 0, fillID: t.findFillID(),
			isNew: isAsked && !c.isKnown(t.LayerID), window: t.Window,
		}
	}
	return read
}

func (c *caches) isKnown(layerID int) bool {
	for _, l := range c.known {
		if l.id == layerID {
			return true
		}
	}
	return false
}

// The layer that this one shapes. The layers of a page name it beside the cut, and those of a cache in it.
func (t toldLayer) findFillID() int {
	if t.CutFill == nil {
		return 0
	}
	if t.CutFill.FillID != nil {
		return *t.CutFill.FillID
	}
	return t.FillID
}

func (t toldLayer) findKind() int {
	if t.Source.General.SourceType == sourceLiveBackground {
		return kindLiveBackground
	}
	switch t.LayerIDObj.Type {
	case typeBackground, typeLogo, typeOsd:
		return kindFree
	case typeCut:
		return kindCut
	}
	return kindLayer
}

func (c *caches) readCapacity(s source) int {
	id := s.SourceID
	switch s.SourceType {
	case sourceCrop:
		id = c.findCropped(id)
	case sourceInput, sourceSplice, sourceInternal, sourceDisk:
	default:
		return 0
	}
	return c.findInterface(id).AuxiliaryInfo.ConnectorInfo.Capacity
}

func (c *caches) findCropped(cropID int) int {
	for _, crop := range c.crops {
		if crop.CropID == cropID {
			return crop.CropIDObj.SourceID
		}
	}
	return 0
}
