import type { FileReply } from '../model/command';

// The scripts that stand in for those of outside map services. Each answers only the calls that the console makes, on a
// blank surface that shows the whole world. A search finds one place.

const SURFACE = `
const toSpot = (element, event) => {
  const { left, top, width, height } = element.getBoundingClientRect();
  return [90 - (180 * (event.clientY - top)) / height, (360 * (event.clientX - left)) / width - 180];
};
const FOUND = [48.2, 16.37];
`;

const BING = `(() => {${SURFACE}
class Location { constructor(latitude, longitude) { Object.assign(this, { latitude, longitude }); } }
class Map {
  constructor(element) { this.element = element; this.entities = { push() {} }; }
  setView() {}
}
class Pushpin {
  constructor(location) { this.location = location; }
  getLocation() { return this.location; }
  setLocation(location) { this.location = location; }
}
const Events = {
  addHandler(target, name, handle) {
    if (name !== 'click') return;
    target.element.addEventListener('click', (event) => handle({ location: new Location(...toSpot(target.element, event)) }));
  },
};
const Search = {
  SearchManager: class {
    geocode({ where, callback }) {
      callback({ results: where === 'nowhere' ? [] : [{ location: new Location(...FOUND) }] });
    }
  },
};
window.Microsoft = { Maps: {
  Location, Map, Pushpin, Events, Search,
  MapTypeId: { road: 'road' },
  Infobox: class { setMap() {} setOptions() {} },
  AutosuggestManager: class {},
  loadModule: (names, callback) => callback(),
} };
})();`;

const BAIDU = `(() => {${SURFACE}
class Point { constructor(lng, lat) { Object.assign(this, { lng, lat }); } }
const toPoint = ([lat, lng]) => new Point(lng, lat);
class Map {
  constructor(id) { this.element = document.getElementById(id); }
  centerAndZoom() {}
  addOverlay() {}
  addEventListener(name, handle) {
    this.element.addEventListener(name, (event) => handle({ point: toPoint(toSpot(this.element, event)) }));
  }
}
class Marker { setPosition() {} addEventListener() {} }
class Geocoder { getPoint(where, callback) { callback(where === 'nowhere' ? null : toPoint(FOUND)); } }
window.BMap = { Point, Map, Marker, Geocoder };
})();`;

const SCRIPTS = new Map([
  ['/map/bing.js', BING],
  ['/map/baidu.js', BAIDU],
]);

/** The script at a path, if there is one. Any page may run these, as it may run those of the real services. */
export function readMapScript(pathname: string): FileReply | undefined {
  const script = SCRIPTS.get(pathname);
  return script ? { bytes: Buffer.from(script), contentType: 'text/javascript; charset=utf-8' } : undefined;
}
