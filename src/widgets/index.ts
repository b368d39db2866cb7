export { default as LoginBtn } from './buttons/LoginBtn.vue'

export { default as KwHeader } from './headers/KwHeader.vue'
export { default as KwHeaderPlain } from './headers/KwHeaderPlain.vue'
export { default as TitleBar } from './headers/TitleBar.vue'

export { default as PagedList } from './lists/PagedList.vue'
export { default as ScrollView } from './lists/ScrollView.vue'
export { usePagedList, type FetchPage } from './lists/usePagedList'

export { default as DialogBox } from './popups/DialogBox.vue'
export { default as KwPop } from './popups/KwPop.vue'
export { default as KwPopupBottomCustom } from './popups/KwPopupBottomCustom.vue'
export { default as KwPopupDialog } from './popups/KwPopupDialog.vue'
export { default as PopupLayer } from './popups/PopupLayer.vue'
export { default as Slip } from './popups/Slip.vue'

export { default as RichText } from './rich-text/RichText.vue'

export { default as EmptyGuide } from './states/EmptyGuide.vue'
export { default as LoadView } from './states/LoadView.vue'
export { default as MissingPage } from './states/MissingPage.vue'
export { useLoad, type LoadState } from './states/useLoad'
export { useSubmit } from './states/useSubmit'
