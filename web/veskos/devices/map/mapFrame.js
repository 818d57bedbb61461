// @ts-nocheck The services bring their own objects, for which there are no types.
// Runs in a frame of its own that reaches nothing but the map service. The page puts `mapOptions` before this script,
// and both talk by messages: the page sends searches, and hears of the picked spot.

const CHECK_PERIOD_MS = 200;
const SETTLE_MS = 400;
/**
 * Five minutes, after which a control that has not appeared is given up.
 */
const LONGEST_LOAD_MS = 300_000;

/**
 * The target origin is left open, and the dialog tells these messages from others by the window
 * that sent them.
 */
const tell = (message) => parent.postMessage(message, '*');

/** Loads the script of a service, and gives the class of its map once its control is there. */
function loadMapView({ address }, isThere, MapView) {
  // The promise settles on a script error, on the time limit, or a short while after the control
  // has appeared.
  return new Promise((resolve, reject) => {
    if (!isThere()) {
      const script = Object.assign(document.createElement('script'), { src: address });
      script.addEventListener('error', reject);
      document.head.append(script);
    }
    const startedMs = performance.now();
    // Polling for the control, rather than waiting for the script's load event, also covers parts
    // that arrive after the script itself has run.
    const timer = setInterval(() => {
      const hasFailed = performance.now() - startedMs > LONGEST_LOAD_MS;
      // Past the limit the load counts as failed, even if the control appears in that very check.
      if (!isThere() && !hasFailed) return;
      clearInterval(timer);
      if (hasFailed) reject(new Error('The map has not loaded.'));
      else setTimeout(() => resolve(MapView), SETTLE_MS);
    }, CHECK_PERIOD_MS);
  });
}

/**
 * Draws the map with the Bing control. Clicks, drags of the pin and search hits all end in pick,
 * which moves the pin and the info box together and reports the spot.
 */
class BingMapView {
  autoSuggestManager;
  searchManager;
  allMarkers = [];

  constructor(vm, options) {
    this.vm = vm;
    this.options = options;
    // The location must be set first, as the map, the info box and the pin are all created from
    // it. Bing takes the latitude before the longitude.
    this.location = new Microsoft.Maps.Location(30, 110);
    this.map = this.getMap();
    this.infoWin = this.getInfoWin();
    // Without chooseSpots there is neither pin nor handler, which is why pick reaches for the pin
    // with an optional call.
    if (!options.chooseSpots) return;
    this.pin = this.getPin();
    this.map.entities.push(this.pin);
    this.bindEvent();
  }

  getMap() {
    const { domId, key, customMapStyle } = this.options;
    return new Microsoft.Maps.Map(document.getElementById(domId), {
      ...{ credentials: key, customMapStyle, center: this.location },
      ...{ mapTypeId: Microsoft.Maps.MapTypeId.road, zoom: 5, maxZoom: 18, showDashboard: false },
    });
  }

  getInfoWin() {
    const infoWin = new Microsoft.Maps.Infobox(this.location, { visible: false });
    infoWin.setMap(this.map);
    return infoWin;
  }

  getPin() {
    return new Microsoft.Maps.Pushpin(this.location, { draggable: true });
  }

  bindEvent() {
    Microsoft.Maps.Events.addHandler(this.map, 'click', ({ location }) => this.pick(location));
    Microsoft.Maps.Events.addHandler(this.pin, 'dragend', () => this.pick(this.pin.getLocation()));
  }

  /**
   * The search modules are loaded at the first search and their managers kept, so later searches
   * run at once.
   */
  getMapSearch(callback) {
    if (this.searchManager && this.autoSuggestManager) return callback();
    Microsoft.Maps.loadModule(['Microsoft.Maps.Search', 'Microsoft.Maps.AutoSuggest'], () => {
      this.searchManager = new Microsoft.Maps.Search.SearchManager(this.map);
      this.autoSuggestManager = new Microsoft.Maps.AutosuggestManager({ maxResults: 10, businessSuggestions: true });
      callback();
    });
  }

  search(where) {
    this.getMapSearch(() =>
      this.searchManager.geocode({
        where,
        // Only the first hit counts. An empty or undefined result list leaves found undefined and
        // is reported as nothing found.
        callback: ({ results: [found] = [] }) => (found ? this.pick(found.location, true) : this.vm.onNothingFound()),
        errorCallback: () => this.vm.onNothingFound(),
      }),
    );
  }

  /**
   * A click or drag happens in the visible part, so the view stays put. A search hit may lie far
   * outside it and is therefore centred.
   */
  pick(location, isCentred = false) {
    this.location = location;
    this.pin?.setLocation(location);
    if (isCentred) this.map.setView({ center: location });
    const { latitude, longitude } = location;
    this.infoWin.setOptions({ location, title: `${latitude.toFixed(6)}, ${longitude.toFixed(6)}`, visible: true });
    this.vm.onSpot(latitude, longitude);
  }
}

/**
 * Offers the same constructor and search method as BingMapView, so the start code below can use
 * either one without knowing which.
 */
class BaiduMapView {
  allMarkers = [];

  constructor(vm, options) {
    this.vm = vm;
    this.options = options;
    this.map = this.getMap();
    this.location = this.getLocation();
    // The map has to be centred before the marker is laid on it, since centerAndZoom is what
    // initialises a Baidu map.
    this.setCenter();
    this.geoc = new BMap.Geocoder();
    if (!options.chooseSpots) return;
    this.marker = this.getMaker();
    this.map.addOverlay(this.marker);
    this.bindEvent();
  }

  getMap() {
    return new BMap.Map(this.options.domId);
  }

  getLocation() {
    const { latitude = 30, longitude = 110 } = this.options.initLatlng ?? {};
    // Baidu takes the longitude first, so the default place becomes Point(110, 30).
    return new BMap.Point(longitude, latitude);
  }

  setCenter() {
    this.map.centerAndZoom(this.location, 5);
  }

  getMaker() {
    return new BMap.Marker(this.location, { enableDragging: true });
  }

  bindEvent() {
    this.map.addEventListener('click', ({ point }) => this.pick(point));
    this.marker.addEventListener('dragend', ({ point }) => this.pick(point));
  }

  search(where) {
    this.geoc.getPoint(where, (point) => (point ? this.pick(point, true) : this.vm.onNothingFound()));
  }

  /**
   * Centring goes through setCenter, so a search hit also returns the zoom to 5. It reads
   * this.location, which must therefore be set beforehand.
   */
  pick(point, isCentred = false) {
    this.location = point;
    this.marker?.setPosition(point);
    if (isCentred) this.setCenter();
    this.vm.onSpot(point.lat, point.lng);
  }
}

/**
 * Pairs the test for a loaded control with the class that uses it. The test needs optional access,
 * as the globals do not exist before the script has run, and the classes touch them only once
 * constructed.
 */
const SERVICES = {
  bing: [() => Boolean(globalThis.Microsoft?.Maps?.Map && Microsoft.Maps.Location), BingMapView],
  baidu: [() => Boolean(globalThis.BMap?.Map && BMap.Point), BaiduMapView],
};

const vm = {
  onSpot: (latitude, longitude) => tell({ kind: 'spot', latitude, longitude }),
  onNothingFound: () => tell({ kind: 'nothingFound' }),
};

// The entry is spread into the last two parameters of loadMapView.
loadMapView(mapOptions, ...SERVICES[mapOptions.service])
  .then(
    (MapView) => {
      // The view and the listener come before the ready message, because the page enables its
      // search on hearing it. An error thrown here is not caught by the second handler of then,
      // but by the catch at the end.
      const view = new MapView(vm, mapOptions);
      addEventListener('message', ({ source, data }) => source === parent && view.search(data.search));
      tell({ kind: 'ready' });
    },
    () => tell({ kind: 'failed' }),
  )
  .catch(() => tell({ kind: 'failed' }));
