// Read at every start, so one build serves every environment. Everybody can read it: no secrets here.
// These addresses are those of the local service. docs/settings.md explains each setting.
window.quenvoroSettings = {
  appEnv: {
    APP_API: '/service/api',
    APP_MS: '/service/ms',
    APP_WSS: '/service/socket',
    APP_OSS: '/service/oss',
    APP_APPLICATION: '/service/application',
    APP_OTHER: '/service/other',
    APP_ADMIN: '/service/admin',
    APP_ENV: 'development',
  },
  ossConfig: {
    bucket: 'local-bucket',
    uploadImageUrl: '/local-bucket',
    timeout: 87600,
    maxSize: 134217728,
  },
  webEditionUrl: '',
  versionRecordsUrl: '',
  documentPreviewUrl: '',
  formerPictureHost: '',
  dingTalkClientId: '',
  servicePhone: '400-000-0000',
  serviceConversation: {
    url: 'https://page.dingtalk.com/wow/dingtalk/act/serviceconversation',
    goodsCode: 'DT_GOODS_000000000000000',
    token: '00000000000000000000000000000000',
  },
  serviceChatUrl: '/service/chat/page?from=quenvoro',
  marketUrls: { ios: '', android: '' },
  legalNotice: ['Quenvoro 工程项目管理', '© 2026 Quenvoro 保留所有权利'],
  payReferer: '',
  mapService: { url: '/service/map', key: 'local', tiles: '/service/map/tiles/{z}/{x}/{y}' },
  defaultPlace: { latitude: 22.5431, longitude: 114.0579, title: '深圳' },
  demoPosition: { latitude: 30.2746, longitude: 120.0227 },
  device: 'auto',
}
