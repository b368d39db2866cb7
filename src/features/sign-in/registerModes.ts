const PASSWORD_RULE = '登录密码，包含大小写字母和数字，密码长度8~16位'

/** The four uses of the register page. Those that make an account ask for a name and end signed in. */
export const REGISTER_MODES = {
  register: {
    title: '注册Quenvoro',
    button: '提交',
    passwordTip: `请设置${PASSWORD_RULE}`,
    makesAccount: true,
  },
  bind: { title: '绑定手机号', button: '绑定', passwordTip: `请设置${PASSWORD_RULE}`, makesAccount: true },
  forget: {
    title: '忘记密码',
    button: '提交',
    passwordTip: `请输入新的${PASSWORD_RULE}`,
    makesAccount: false,
  },
  editPassword: {
    title: '修改密码',
    button: '确定',
    passwordTip: `请设置新的${PASSWORD_RULE}`,
    makesAccount: false,
  },
}
