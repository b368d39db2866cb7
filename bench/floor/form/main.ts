import { createApp } from 'vue'
import FloorForm from './FloorForm.vue'

createApp(FloorForm).mount('#app')
