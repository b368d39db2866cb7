// Fetched only with a map, since `MapView` imports it when it is drawn.
import 'leaflet/dist/leaflet.css'

export { circle, featureGroup, icon, map, marker, tileLayer } from 'leaflet'
