// What the main page shows beside the messages, the guides over it, and the service's own texts.
import type { Banner, GuideLog, MessageGroup, SystemTexts, VersionRecord } from '@/server/types'
import { oneOf, signedInUser, type Area } from '../../call.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { groupAnswers } from './groups.ts'
import { guideAnswers } from './guides.ts'
import { newBanners } from './seed.ts'
import { systemTexts } from './systemTexts.ts'

declare module '../../world.ts' {
  interface World {
    /** By user, in their own order. Whoever is missing has the usual ones. */
    messageGroups: Map<string, MessageGroup[]>
    guideLogs: (GuideLog & { userId: string })[]
    banners: Banner[]
    systemTexts: SystemTexts
    /** The newest first. */
    appVersions: VersionRecord[]
  }
}

export const home = {
  world: () => ({
    messageGroups: new Map(),
    guideLogs: [],
    banners: newBanners(),
    systemTexts: { ...systemTexts },
    appVersions: [{ version: '1.3.6', url: 'https://example.com/quenvoro', contents: '优化使用体验' }],
  }),

  seed(world) {
    // Only the newcomer is shown around.
    for (const { id: userId } of world.users.filter(({ id }) => id !== DEMO_PEOPLE.newcomer.id)) {
      for (const guide_name of ['mainIndex', 'mainProject', 'mainWorkbench', 'mainMine'] as const)
        world.guideLogs.push({ userId, device: 'seed', guide_type: 'common', guide_name })
    }
  },

  answers: {
    other: {
      ...groupAnswers,
      ...guideAnswers,

      'GET /api/banner/index'(call) {
        signedInUser(call)
        return { data: call.world.banners }
      },

      'GET /api/index/system': ({ world }) => ({ data: world.systemTexts }),
    },

    admin: {
      'GET /admin/edition_log/app_version'(call) {
        oneOf(call, 'platform', ['ios', 'android'])
        return { data: call.world.appVersions }
      },
    },
  },
} satisfies Area
