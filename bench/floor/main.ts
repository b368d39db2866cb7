import { createApp } from 'vue'
import Floor from './Floor.vue'

createApp(Floor).mount('#app')
