package main

// The rule by which simulated devices judge whether their cards can carry a set of layers. The service has the same one
// in `resourceRule.ts`, as service and device are two programs, and a test holds the two together.

// How a layer takes part: as a picture, as the shape of another layer, or as a live background. The kind "free" is that
// of other backgrounds and of logos, which take nothing.
const (
	kindLayer = iota
	kindCut
	kindLiveBackground
	kindFree
)

// The verdicts, numbered as the console expects them.
const (
	pass               = 0
	unitsOver          = 1
	layersOver         = 2
	mainLayersOver     = 3
	cutAboveFill       = 4
	cutLayersOver      = 5
	liveBackgroundOver = 7
)

const (
	dualLink = 1
	fourK    = 2
)

type rect struct{ X, Y, Width, Height float64 }

func (a rect) overlaps(b rect) bool {
	return a.X < b.X+b.Width && b.X < a.X+a.Width && a.Y < b.Y+b.Height && b.Y < a.Y+a.Height
}

type layer struct {
	id       int
	screen   string
	region   int
	kind     int
	capacity int
	isKeyed  bool
	fillID   int
	isNew    bool
	window   rect
}

// The visible part of an output on its screen.
type output struct {
	screen      string
	interfaceID int
	slotID      int
	place       rect
}

// What a card can carry in each region of a screen, or what layers take of it.
type card struct{ slotID, units, layers, mainLayers, cutLayers int }

type verdict struct {
	layerID    int
	state      int
	interfaces []int
}

func (l layer) covers(o output) bool { return l.screen == o.screen && l.window.overlaps(o.place) }

func (l layer) isOnCard(outputs []output, slotID int) bool {
	for _, o := range outputs {
		if o.slotID == slotID && l.covers(o) {
			return true
		}
	}
	return false
}

// How many units a layer takes of a card: its own once, and those of a live background for each output.
func (l layer) countUnits(outputs []output, slotID int) int {
	count := 0
	switch {
	case l.kind == kindLiveBackground:
		for _, o := range outputs {
			if o.screen == l.screen && o.slotID == slotID {
				count++
			}
		}
		return count
	case l.kind == kindFree || !l.isOnCard(outputs, slotID):
		return 0
	case l.capacity == dualLink:
		count = 2
	case l.capacity == fourK:
		count = 4
	default:
		count = 1
	}
	if l.isKeyed {
		count *= 2
	}
	return count
}

func countUse(layers []layer, outputs []output, slotID int, screen string, region int) card {
	use := card{slotID: slotID}
	for _, l := range layers {
		if l.screen != screen || l.region != region {
			continue
		}
		use.units += l.countUnits(outputs, slotID)
		if !l.isOnCard(outputs, slotID) {
			continue
		}
		switch l.kind {
		case kindCut:
			use.cutLayers++
		case kindLayer:
			use.layers++
			if l.capacity == fourK {
				use.mainLayers++
			}
		}
	}
	return use
}

// How many layers a card can carry as things are. One without a free unit is full, however few layers have taken them.
func countPlaces(use, limit card) int {
	places := use.layers + limit.units - use.units
	if places > limit.layers {
		places = limit.layers
	}
	if places < use.layers {
		places = use.layers
	}
	return places
}

func (l layer) findState(use, limit card) int {
	isPicture := l.kind == kindLayer
	switch {
	case l.kind == kindLiveBackground:
		if use.units > limit.units {
			return liveBackgroundOver
		}
	case isPicture && l.capacity == fourK && use.mainLayers > limit.mainLayers:
		return mainLayersOver
	case use.units > limit.units:
		return unitsOver
	case isPicture && use.layers > limit.layers:
		return layersOver
	case l.kind == kindCut && use.cutLayers > limit.cutLayers:
		return cutLayersOver
	}
	return pass
}

func (l layer) judge(all []layer, outputs []output, cards []card) verdict {
	v := verdict{layerID: l.id, interfaces: []int{}}
	if l.kind == kindFree {
		return v
	}
	if l.kind == kindCut {
		for _, fill := range all {
			if fill.id == l.fillID && fill.kind == kindLayer && l.capacity > fill.capacity {
				v.state = cutAboveFill
			}
		}
	}
	for _, limit := range cards {
		if l.countUnits(outputs, limit.slotID) == 0 {
			continue
		}
		state := l.findState(countUse(all, outputs, limit.slotID, l.screen, l.region), limit)
		if state == pass {
			continue
		}
		if v.state == pass {
			v.state = state
		}
		for _, o := range outputs {
			isConcerned := l.kind == kindLiveBackground || l.covers(o)
			if isConcerned && o.screen == l.screen && o.slotID == limit.slotID {
				v.interfaces = append(v.interfaces, o.interfaceID)
			}
		}
	}
	return v
}

// Judges layers as they would be after a change, among all the others. New ones take the free places in their order.
// One that is there already fails only where a card is over its limits without any new layer.
func judgeLayers(known, asked []layer, outputs []output, cards []card, replacesRegions bool) []verdict {
	isReplaced := func(l layer) bool {
		for _, other := range asked {
			if !other.isNew && other.id == l.id {
				return true
			}
			if replacesRegions && other.screen == l.screen && other.region == l.region {
				return true
			}
		}
		return false
	}
	all := []layer{}
	for _, l := range known {
		if !isReplaced(l) {
			all = append(all, l)
		}
	}
	for _, l := range asked {
		if !l.isNew {
			all = append(all, l)
		}
	}
	verdicts := []verdict{}
	for _, l := range asked {
		if l.isNew {
			all = append(all, l)
		}
		verdicts = append(verdicts, l.judge(all, outputs, cards))
	}
	return verdicts
}
