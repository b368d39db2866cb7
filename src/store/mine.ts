import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { accountRequests, homeApi } from '@/server'
import type {
  CallerOptions,
  GoodType,
  ServicePackage,
  ServiceSolution,
  UserInfoAnswer,
  UserInfoRecord,
  UserRecord,
} from '@/server'
import { storage } from '@/shell'

/** A row of the service shop's cart. There is one per good. */
export interface CartItem {
  solution: ServiceSolution
  package: ServicePackage
  type: GoodType
  isChecked: boolean
}

declare module '@/shell' {
  interface StorageTable {
    [cartKey: `cart${string}`]: CartItem[]
  }
}

const NOBODY: UserInfoRecord = {
  user: {
    id: '',
    username: '',
    phone: '',
    avatar: '',
    gender: 0,
    birthday: '',
    site_data: [],
    is_set_password: 0,
  },
  company: { id: '', name: '', logo: '', is_manager: 0, is_master: 0, is_perfect: 0 },
}

const isSameSolution = (a: CartItem, b: CartItem) => a.solution.id === b.solution.id

/** The signed-in user with the current company, and their cart. */
export const useMineStore = defineStore('mine', () => {
  const user_info = ref(structuredClone(NOBODY))
  const cartData = ref<CartItem[]>([])

  const isUserLoaded = computed(() => user_info.value.user.id !== '')
  const isAdministrator = computed(() => {
    const { is_manager, is_master } = user_info.value.company
    return Boolean(is_manager || is_master)
  })
  const caller = computed(() => ({ company_id: user_info.value.company.id, uid: user_info.value.user.id }))
  const cartKey = computed(() => `cart${user_info.value.company.id}${user_info.value.user.id}` as const)

  let lastAsked = 0
  let lastTaken = 0

  /** The server leaves out what the user has not entered yet. */
  function setUserInfo(answer: UserInfoAnswer): void {
    user_info.value = {
      ...answer,
      user: { ...NOBODY.user, ...answer.user },
      company: { ...NOBODY.company, ...(answer.company?.id ? answer.company : undefined) },
    }
  }

  function forgetUser(): void {
    user_info.value = structuredClone(NOBODY)
    cartData.value = []
  }

  async function userInfoAjax(options?: CallerOptions): Promise<UserInfoRecord> {
    const asked = ++lastAsked
    const { data } = await homeApi.api_user_info(undefined, options)
    // A slow answer from before a company switch must not bring the old company back.
    if (asked > lastTaken) {
      lastTaken = asked
      setUserInfo(data)
    }
    return user_info.value
  }

  /** Notes changes that the server has just accepted, so that they show even if the user record cannot be read again. */
  function noteOwnChange(changes: Partial<UserRecord>): Promise<UserInfoRecord> {
    const { user } = user_info.value
    Object.assign(user, changes)
    // The login page offers the stored phone number.
    storage.set('user_info', { ...storage.get('user_info'), ...changes })
    return userInfoAjax()
  }

  function getCartFn(): void {
    const stored = storage.get(cartKey.value)
    cartData.value = Array.isArray(stored) ? stored : []
  }

  function localStorageCartFn(): void {
    storage.set(cartKey.value, cartData.value)
  }

  function replaceFn(rows: CartItem[] = []): void {
    cartData.value = rows
    localStorageCartFn()
  }

  function addCartFn(added: CartItem): void {
    const rows = cartData.value
    const isHeld = rows.some((row) => isSameSolution(row, added))
    replaceFn(isHeld ? rows.map((row) => (isSameSolution(row, added) ? added : row)) : [...rows, added])
  }

  function delCartFn(removed: CartItem[]): void {
    replaceFn(cartData.value.filter((row) => !removed.some((other) => isSameSolution(row, other))))
  }

  /** Loads the cart of the current company and user, with no row marked. */
  function initCartFn(): void {
    getCartFn()
    replaceFn(cartData.value.map((row) => ({ ...row, isChecked: false })))
  }

  return {
    user_info,
    isUserLoaded,
    isAdministrator,
    caller,
    setUserInfo,
    forgetUser,
    userInfoAjax,
    noteOwnChange,

    cartData,
    getCartFn,
    localStorageCartFn,
    replaceFn,
    addCartFn,
    delCartFn,
    initCartFn,

    editInfoAjax: accountRequests.updateProfile,
    editPicAjax: ({ path, type = 'image' }: { path: Blob; type?: string }) =>
      accountRequests.uploadFile({ filePath: path, name: 'file', formData: { type } }),
    setAuditAjax: accountRequests.decideMembership,
    setReportAjax: accountRequests.decideReport,
    setApplicationAjax: accountRequests.decideApplication,
  }
})
