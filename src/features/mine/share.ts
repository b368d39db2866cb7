import { device, type Share } from '@/device'
import { showToast } from '@/shell'

export const share = (content: Share) => device.share(content).catch(() => showToast('当前设备不支持分享'))
