// `MapView` imports this file when it draws a map, so that pages without a map do not load Leaflet.
import 'leaflet/dist/leaflet.css'

export { circle, featureGroup, icon, latLng, map, marker, tileLayer } from 'leaflet'
