export { default as Add } from './buttons/Add.vue'
export { default as KwBottom } from './buttons/KwBottom.vue'
export { default as KwBtn } from './buttons/KwBtn.vue'
export { default as KwFixedBtn } from './buttons/KwFixedBtn.vue'
export { default as LoginBtn } from './buttons/LoginBtn.vue'

export { default as KwListOne } from './cards/KwListOne.vue'
export type { CardLine, CardRecord } from './cards/listCard'

export type { DropDownPane, DropDownValue } from './filter/dropDown'
export { default as DropDownMenu } from './filter/DropDownMenu.vue'
export type { Filter, FilterChip, FilterField, TimeFilterValue } from './filter/filterFields'
export { default as FilterPanel } from './filter/FilterPanel.vue'
export { default as KwEnum } from './filter/KwEnum.vue'
export { default as KwInput } from './filter/KwInput.vue'
export { default as KwShow } from './filter/KwShow.vue'
export { default as KwTime } from './filter/KwTime.vue'
export { useFilter, type ListFilter } from './filter/useFilter'

export type { BroughtBack, FormRow, RowChange } from './form-row/formRow'
export { default as KwUserInfo } from './form-row/KwUserInfo.vue'

export { default as GuideStep } from './guide/GuideStep.vue'

export { default as KwHeader } from './headers/KwHeader.vue'
export { default as KwHeaderPlain } from './headers/KwHeaderPlain.vue'
export { default as TitleBar } from './headers/TitleBar.vue'

export { default as KwSearch } from './inputs/KwSearch.vue'
export { default as KwSearchBox } from './inputs/KwSearchBox.vue'
export type { SearchBox } from './inputs/searchBox'
export { default as KwText } from './inputs/KwText.vue'

export { default as PagedList } from './lists/PagedList.vue'
export { default as ScrollView } from './lists/ScrollView.vue'
export { usePagedList, type FetchPage } from './lists/usePagedList'

export type { DateTimeType } from './pickers/dateTime'
export { default as DateTimePicker } from './pickers/DateTimePicker.vue'

export { choosePictures } from './pictures/choosePictures'
export type { GridEntry } from './pictures/gridEntry'
export { default as KwCamera } from './pictures/KwCamera.vue'
export { default as KwPic } from './pictures/KwPic.vue'
export { default as KwVideo } from './pictures/KwVideo.vue'
export { default as PicturePreview } from './pictures/PicturePreview.vue'
export { redrawPicture } from './pictures/redrawPicture'

export { default as BasePopup } from './popups/BasePopup.vue'
export { default as DialogBox } from './popups/DialogBox.vue'
export { default as DialogMask } from './popups/DialogMask.vue'
export { default as KwPop } from './popups/KwPop.vue'
export { default as KwPopupBottomCustom } from './popups/KwPopupBottomCustom.vue'
export { default as KwPopupDialog } from './popups/KwPopupDialog.vue'
export { default as PopupLayer } from './popups/PopupLayer.vue'
export { default as Slip } from './popups/Slip.vue'

export { default as City } from './regions/City.vue'
export { levelOf, siteText } from './regions/siteValue'

export { default as RichText } from './rich-text/RichText.vue'

export { default as KwAdd } from './rows/KwAdd.vue'
export { default as KwItem } from './rows/KwItem.vue'
export { default as KwItemLabel } from './rows/KwItemLabel.vue'
export { default as KwTitle } from './rows/KwTitle.vue'
export type { MenuRow } from './rows/menuRow'

export { default as EmptyGuide } from './states/EmptyGuide.vue'
export { default as LoadView } from './states/LoadView.vue'
export { default as MissingPage } from './states/MissingPage.vue'
export { useLoad, type LoadState } from './states/useLoad'
export { useSubmit } from './states/useSubmit'

export { default as HeaderSwiper } from './tabs/HeaderSwiper.vue'
export { default as KwTab } from './tabs/KwTab.vue'
