import { ArrowLeftRight, Archive, BadgeCheck, BookOpen, Boxes, Building2, CalendarClock } from '@lucide/vue'
import {
  CalendarDays,
  Check,
  CircleCheck,
  CircleQuestionMark,
  ClipboardList,
  Clock,
  Coins,
} from '@lucide/vue'
import { Construction, FileText, FolderKanban, History, IdCard, LayoutGrid, ListChecks } from '@lucide/vue'
import {
  ListTodo,
  Megaphone,
  Package,
  PenLine,
  Pin,
  ReceiptText,
  ShoppingBag,
  ShoppingCart,
} from '@lucide/vue'
import { Stamp, Stethoscope, Store, Tag, Timer, TowerControl, UserCog, UserPlus, Users } from '@lucide/vue'
import { Wrench } from '@lucide/vue'
import type { Component } from 'vue'

const ICONS: Partial<Record<string, Component>> = {
  'icon-architecture': Building2,
  'icon-badge': BadgeCheck,
  'icon-calendar': CalendarDays,
  'icon-card': IdCard,
  'icon-coin': Coins,
  'icon-construction': Construction,
  'icon-doctor': Stethoscope,
  'icon-exchange': ArrowLeftRight,
  'icon-maintain': Wrench,
  'icon-materials': Package,
  'icon-means': Boxes,
  'icon-menu': LayoutGrid,
  'icon-moneylist': ReceiptText,
  'icon-nail': Pin,
  'icon-notice': Megaphone,
  'icon-pack': Archive,
  'icon-pape': FileText,
  'icon-pass': CircleCheck,
  'icon-pen': PenLine,
  'icon-people': Users,
  'icon-personnel': UserCog,
  'icon-plan': ClipboardList,
  'icon-procurement': ShoppingCart,
  'icon-project': FolderKanban,
  'icon-purchase': ShoppingBag,
  'icon-q': CircleQuestionMark,
  'icon-record': History,
  'icon-register': UserPlus,
  'icon-right': Check,
  'icon-rw': ListTodo,
  'icon-second': Timer,
  'icon-shopping': Store,
  'icon-stamp': Stamp,
  'icon-tag': Tag,
  'icon-tally': ListChecks,
  'icon-time': Clock,
  'icon-timeplan': CalendarClock,
  'icon-tower': TowerControl,
}

/** The server names a manual's icon. The numbered ones, "icon-37" to "icon-70", have no picture here. */
export const manualIcon = (name = ''): Component => ICONS[name] ?? BookOpen
